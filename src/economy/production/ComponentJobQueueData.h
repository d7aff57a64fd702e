#pragma once

#include "economy/pricing/GamePricing.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/production/ComponentJobQueueSettings.h"
#include "economy/production/EntityDrop.h"
#include "economy/production/EntityJob.h"
#include "economy/production/ItemCraftData.h"
#include "state/entities/ComponentData.h"
#include "state/items/DisplayType.h"
#include "state/items/ProcessMethod.h"

class PlayerItems;

// An entity's production queue: one job runs, others wait behind it, and each that ends leaves a product to claim.
// It takes no payment for jobs, and doesn't know what its entity is.
//
//     "JOB": { "queueSlotsBasic": 2, "queueSlotsMax": 6, "SlotPrice": "i * 10", "RecipeList": [ … ] }
class ComponentJobQueueData : public ComponentData<ComponentJobQueue, ComponentJobQueueSettings>,
                              public GamePricing::IHandle {
    OBJECT(ComponentJobQueueData, ComponentData)
public:
    using JobEvent = Event<ComponentJobQueueData&, EntityJob&>;
    using DropEvent = Event<ComponentJobQueueData&, EntityDrop&>;
    using QueueEvent = Event<ComponentJobQueueData&>;
    // By item kind id.
    using CountFactors = std::map<int, double>;

    std::vector<Owned<ItemCraftData>> RecipeList;
    // The waiting places that every entity of the kind has, and the most that can be bought. A queue whose most is 0
    // keeps only its newest product.
    uint8_t queueSlotsBasic = 0, queueSlotsMax = 0;
    // Each finished job also offers the bonus, for that many seconds.
    bool UseBonusTime = false;
    int BonusTime = 0;
    Item Bonus;

    // An event's OnGlobal twin is raised right after it. OnProduceBegin comes again whenever the view appears;
    // OnProduceUpdate ends each step that leaves a job running.
    JobEvent OnProduceEnqueue, OnProduceBegin, OnProduceUpdate, OnProduceFinish;
    static inline JobEvent OnGlobalProduceEnqueue, OnGlobalProduceBegin, OnGlobalProduceFinish;
    // The products have changed; a claim has left none.
    QueueEvent OnDropUpdate, OnDropsClaimed;
    static inline QueueEvent OnGlobalDropUpdate, OnGlobalDropsClaimed;
    // ClaimDrop raises it after the product has left the queue, ClaimDropAll before.
    DropEvent OnDropClaimed;
    static inline DropEvent OnGlobalDropClaimed;
    // A waiting place was bought; the time of the bonus is over.
    Event<> OnQueueUpdate, OnBonusEnd;
    // Subscribers hand one flag on, which starts true.
    Event<ComponentJobQueueData&, bool& /*allowed*/> OnTryClaim;
    // One "yes" lets the products into storages that have no room for them.
    static inline Hook<bool(const ComponentJobQueueData&)> NeedsNoRoom;

    // Recipes: the first that fits, or none

    ItemCraftData* GetRecipe(int itemId) const;
    ItemCraftData* GetRecipe(const ItemData* item) const;
    bool GotRecipe(int itemId) const { return GetRecipe(itemId); }
    bool GotRecipe(const ItemData* item) const { return GetRecipe(item); }
    // Only a recipe's first component is looked at.
    ItemCraftData* GetRecipeByComponent(int itemId) const;

    // Jobs

    // None when the queue is full, or has no recipe for the item.
    EntityJob* AddJob(int seconds, int itemId, double count);
    EntityJob* AddJob(const ItemCraftData& recipe);
    EntityJob* AddJob(const ItemData* item, std::optional<double> count = {});
    // A timer: it makes nothing, and OnProduceEnqueue is not raised.
    EntityJob* AddJob(int seconds);
    // Without the queue's events.
    EntityJob* MakeJob(int seconds, int itemId, double count);
    // Without events, and the entity's state stays.
    void ClearJobs() { jobs.clear(); }

    // The running one first.
    const std::vector<Owned<EntityJob>>& GetJobs() const { return jobs; }
    EntityJob* GetCurrentJob() const { return jobs.empty() ? nullptr : jobs.front().Get(); }
    bool GotJob() const { return !jobs.empty(); }
    // It would refuse another job.
    bool IsFull() const { return jobs.size() > queueSlots; }
    // By how much it was queued shorter than its recipe.
    int SecondsSaved(const EntityJob& job) const;

    // The running job ends now, and those behind it follow as if that had been its time.
    void DoCurrentJob();
    // The same for a later answer: it ends the job that runs now, and no other.
    Callback<> FinishingOfCurrentJob();
    // The same for its price in premium currency; false without a job, or without the means.
    bool SpeedUp();
    // With that booster, the first of a day is free.
    double SpeedUpPrice() const;
    // No more than the running job has left; false without one.
    bool SpeedUpSeconds(int seconds);

    int Timer() const override { return jobs.empty() ? 0 : jobs.front()->Timer(); }
    const DatabaseEntry* Entry() const override;

    // Products, in the order in which they were finished

    EntityDrops GetDrop() const { return {drop.begin(), drop.end()}; }
    EntityDrop* FirstDrop() const { return drop.empty() ? nullptr : drop.front().Get(); }
    size_t DropCount() const { return drop.size(); }
    bool GotDrop() const { return !drop.empty(); }
    void SetDrop(const ItemList& products);
    void ClearDrop();

    bool IsClaimAllowed();
    struct ClaimOptions {
        bool one = false;     // a single piece of the product
        bool byType = false;  // all others of its kind too
        bool putOnStore = true;
        DisplayType display = DisplayType::Normal;
        ProcessMethod method = ProcessMethod::Reject;
    };
    // With its experience. A storage that refuses is asked for its upgrade: the answer is then false, and what was
    // claimed before stays claimed.
    bool ClaimDrop(EntityDrop* product, const ClaimOptions& options);
    // The first product.
    bool ClaimDrop(const ClaimOptions& options);

    struct ClaimAllOptions {
        bool onlyAll = false;                   // a product that wouldn't fit keeps all back, and asks for an upgrade
        const CountFactors* factors = nullptr;  // for the counts, not the experience
        DisplayType display = DisplayType::Normal;
        ProcessMethod method = ProcessMethod::Reject;
    };
    // Whether all products fit. Otherwise the storage's upgrade has been requested.
    bool EnsureRoomForDrop() const;
    // Until a storage refuses; whether anything was claimed. OnTryClaim is not asked.
    bool ClaimDropAll(const ClaimAllOptions& options);

    bool BonusActive() const { return bonusActive; }
    void SetBonusActive(bool value) { bonusActive = value; }
    // The oldest offer of the bonus that is still among the products, or none.
    EntityDrop* BonusDrop() const;

    // Waiting places: the queue holds one job more than it has of them

    int GetQueueSlots() const { return queueSlots; }
    // -1 for any place but the next one, and beyond the most.
    int SlotPrice(int place) const;
    bool SlotPurchase();
    // Never lowers it.
    void SetSlotCount(int count);

    void OnLoaded() override;
    void OnInit() override;
    void UpdateSecond(int /*seconds*/) override { Step(); }
    void OnViewEnable(EntityView&) override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

private:
    void Step();
    void FinishCurrentJob();
    void MoveJobs(int64_t seconds);
    void OfferBonus();
    void CloseBonusWindow();
    void TellIfRunning(const Ref<EntityJob>& job);
    void TellDropUpdate();
    void TellIfAllClaimed();

    ProcessMethod Allowed(ProcessMethod method) const;
    Owned<EntityDrop> TakeOut(const EntityDrop& product);
    bool Claim(EntityDrop& product, double units, const ClaimOptions& options);
    void GiveExperience(double amount) const;
    bool PayGems(double price) const;
    PlayerItems& Storages() const;

    std::vector<Owned<EntityJob>> jobs;
    std::vector<Owned<EntityDrop>> drop;
    // Of kinds that the item table doesn't have. They are only written back: a mistake in a table must neither eat
    // them nor block the queue.
    std::vector<Owned<EntityDrop>> unknownDrop;
    uint8_t queueSlots = 0;

    EntityDrops bonusOffers;
    int64_t bonusTime = 0;  // when the window closes
    bool bonusActive = false;
};
