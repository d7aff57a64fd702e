/*
 * Runs an entity's production queue, from waiting jobs through finished products to their claim
 * into the player's storages. Jobs stand in order with absolute ending times, and Step finishes
 * those whose time has come and turns them into products. Speeding up shifts the ending times and
 * calls Step at once. Each stage is announced by events whose listeners may change the queue, so
 * the order of state changes and events matters throughout. Bought waiting places, jobs and
 * products are what the saved form carries.
 */
#include "economy/production/ComponentJobQueueData.h"

#include "core/collections/ExDictionary.h"
#include "core/time/Clocks.h"
#include "economy/boosters/BonusAbilitySpeedUp.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(ComponentJobQueueData, RecipeList, queueSlotsBasic, queueSlotsMax, UseBonusTime, BonusTime, Bonus)

namespace {

// The component's own listeners hear of it before the global ones.
template <class... Args> void Raise(const Event<Args&...>& own, const Event<Args&...>& global, Args&... args) {
    own(args...);
    global(args...);
}

template <class T> T* FindFirst(const std::vector<Owned<T>>& list, auto fits) {
    for (T* element : list)
        if (fits(*element)) return element;
    return nullptr;
}

// The others follow the first one at their distance.
void BoundWaits(const std::vector<Owned<EntityJob>>& jobs) {
    // Needs at least one job; Step makes sure of that.
    const EntityJob& first = *jobs.front();
    if (first.Length() == EntityJob::UnknownLength) return;
    // The same excess is taken off every job. If endings are 500 and 560 and the excess is 100,
    // they become 400 and 460, and the second still takes its 60.
    const int64_t excess = first.endingTime - Clocks::Bounded(first.endingTime, first.Length());
    if (excess > 0)
        for (EntityJob* job : jobs) job->endingTime -= excess;
}

template <class... Lists> JsonArray Saved(const Lists&... lists) {
    JsonArray saved;
    for (const auto* list : {&lists...})
        for (const EntityProduction* element : *list) saved.Add(element->Serialize());
    return saved;
}

}

void ComponentJobQueueData::OnLoaded() {
    // The recipe searches dereference every element, so empty ones have to go first.
    std::erase_if(RecipeList, [](const ItemCraftData* recipe) { return !recipe; });
}

void ComponentJobQueueData::OnInit() {
    // A count above the basic one is kept, so bought places survive. Otherwise it becomes the
    // basic count, held to the maximum: basic 2 with maximum 1 gives 1.
    if (queueSlots <= queueSlotsBasic) queueSlots = std::min(queueSlotsBasic, queueSlotsMax);
}

void ComponentJobQueueData::OnViewEnable(EntityView&) { TellIfRunning(GetCurrentJob()); }

const DatabaseEntry* ComponentJobQueueData::Entry() const {
    return Entity() ? &Entity()->GetEntityData() : &GetEntityData();
}

PlayerItems& ComponentJobQueueData::Storages() const { return *PlayerItems::Get(Entity()->GetPlayer()); }

bool ComponentJobQueueData::PayGems(double price) const {
    return Storages().RemoveItem(Item::GemID(), price, Entity()->ViewGameObject());
}

// Recipes

ItemCraftData* ComponentJobQueueData::GetRecipe(int itemId) const {
    return FindFirst(RecipeList, [&](const ItemCraftData& recipe) { return recipe.Item.Id() == itemId; });
}

ItemCraftData* ComponentJobQueueData::GetRecipe(const ItemData* item) const {
    return item ? GetRecipe(item->id) : nullptr;
}

ItemCraftData* ComponentJobQueueData::GetRecipeByComponent(int itemId) const {
    // Looks at the first component only; a recipe that uses the item in second place isn't found.
    return FindFirst(RecipeList, [&](const ItemCraftData& recipe) {
        return !recipe.Components.empty() && recipe.Components.front().Id() == itemId;
    });
}

// Jobs

EntityJob* ComponentJobQueueData::AddJob(int seconds, int itemId, double count) {
    EntityJob* job = MakeJob(seconds, itemId, count);
    if (!job) return nullptr;
    // Enqueueing is told before beginning, and TellIfRunning stays silent unless the job is at the
    // head of the queue.
    Raise(OnProduceEnqueue, OnGlobalProduceEnqueue, *this, *job);
    TellIfRunning(job);
    return job;
}

EntityJob* ComponentJobQueueData::AddJob(const ItemCraftData& recipe) {
    return AddJob(recipe.Time, recipe.Item.Id(), recipe.Item.Count());
}

// Without a count the recipe's own is used; a count of 0 that is passed explicitly is kept.
EntityJob* ComponentJobQueueData::AddJob(const ItemData* item, std::optional<double> count) {
    if (const ItemCraftData* recipe = GetRecipe(item))
        return AddJob(recipe->Time, item->id, count.value_or(recipe->Item.Count()));
    Log::Error(Format("Failed to add task: receipe for item \"{0}\" not found for entity {1}",
                      item ? item->Name() : "null", Entry()->Name()),
               this);
    return nullptr;
}

// A bare wait: it has no item, raises no enqueue event and leaves no product when it ends.
EntityJob* ComponentJobQueueData::AddJob(int seconds) {
    EntityJob* job = MakeJob(seconds, Item::NoKind, 0);
    TellIfRunning(job);
    return job;
}

EntityJob* ComponentJobQueueData::MakeJob(int seconds, int itemId, double count) {
    if (IsFull()) {
        Log::Info(Format("Jobs queue for {0} is full!", Owner().LogName()), this);
        return nullptr;
    }
    // A job starts when the last one in the queue ends. At time 1000, jobs of 60 and 30 seconds
    // end at 1060 and 1090.
    int64_t start = jobs.empty() ? Clocks::Time() : jobs.back()->endingTime;
    EntityJob* job = jobs.emplace_back(Make<EntityJob>(itemId, count, start + seconds, seconds));
    Entity()->StateChange(EntityState::PRODUCE);
    return job;
}

int ComponentJobQueueData::SecondsSaved(const EntityJob& job) const {
    const ItemCraftData* recipe = GetRecipe(job.ID());
    // A recipe time of 100 and a job length of 80 give 20. An unknown length, a missing recipe or
    // a longer job gives 0.
    return recipe && job.Length() != EntityJob::UnknownLength ? std::max(recipe->Time - job.Length(), 0) : 0;
}

void ComponentJobQueueData::TellIfRunning(const Ref<EntityJob>& job) {
    if (job && job == GetCurrentJob() && !Entity()->IsDestroyed())
        Raise(OnProduceBegin, OnGlobalProduceBegin, *this, *job);
}

// Any subscriber may add jobs, clear them or destroy the entity, so the queue is looked at anew after each event.
void ComponentJobQueueData::Step() {
    // Done before the check for jobs, so the window also closes while the queue is idle.
    if (UseBonusTime && bonusActive && Clocks::Time() >= bonusTime) CloseBonusWindow();
    if (jobs.empty()) return;
    BoundWaits(jobs);

    while (GotJob() && jobs.front()->IsDone() && !Entity()->IsDestroyed()) FinishCurrentJob();

    // A listener may have destroyed the entity in the loop; neither its state nor its listeners
    // are touched after that.
    if (Entity()->IsDestroyed()) return;
    if (jobs.empty()) Entity()->StateReset();
    else OnProduceUpdate(*this, *jobs.front());
}

void ComponentJobQueueData::FinishCurrentJob() {
    // Taken out of the queue before any event, so listeners already see the next job as the
    // current one, while this local owner keeps the finished job alive to the end.
    Owned<EntityJob> finished = std::move(jobs.front());
    jobs.erase(jobs.begin());
    if (finished->AsItem()) {
        // Where the maximum of places is 0, the new product replaces whatever was still unclaimed.
        if (queueSlotsMax == 0) drop.clear();
        drop.push_back(Make<EntityDrop>(*finished));
    } else if (finished->ID() != Item::NoKind) {
        // A product whose id has no item data can't be claimed, but it is kept apart and saved
        // with the others.
        unknownDrop.push_back(Make<EntityDrop>(*finished));
    }
    if (UseBonusTime) OfferBonus();

    Raise(OnProduceFinish, OnGlobalProduceFinish, *this, *finished);
    // Read after the finish event, since listeners may have changed the queue. It is held as a
    // reference because those of the drop update may remove the job before TellIfRunning looks at
    // it.
    Ref<EntityJob> next = GetCurrentJob();
    TellDropUpdate();
    TellIfRunning(next);
}

// Negative seconds bring the endings nearer. All jobs move together, as each one's start is the
// ending of the one before.
void ComponentJobQueueData::MoveJobs(int64_t seconds) {
    for (EntityJob* job : jobs) job->endingTime += seconds;
    Step();
}

void ComponentJobQueueData::DoCurrentJob() {
    // At time 1000, with endings at 1040 and 1100, everything moves by -40: the first job is done
    // and the second ends at 1060.
    if (GotJob()) MoveJobs(Clocks::Time() - jobs.front()->endingTime);
}

double ComponentJobQueueData::SpeedUpPrice() const {
    return BonusAbilitySpeedUp::IsOffered() ? 0 : GamePricing::SpeedUpPrice(this);
}

bool ComponentJobQueueData::SpeedUp() {
    // The payment is tried last, so an empty queue costs nothing.
    if (!GotJob() || !PayGems(SpeedUpPrice())) return false;
    // What costs nothing anyway, as in a lesson, doesn't use up the day's free one.
    if (GamePricing::SpeedUpPrice(this) > 0) BonusAbilitySpeedUp::SetAvailable(false);
    DoCurrentJob();
    return true;
}

Callback<> ComponentJobQueueData::FinishingOfCurrentJob() {
    // Remembers which job was current when the callback was made. If that one has ended by the
    // time it runs, nothing happens, and the job after it isn't finished in its place.
    return {this, [this, job = Ref(GetCurrentJob())] {
                if (job && job == GetCurrentJob()) DoCurrentJob();
            }};
}

bool ComponentJobQueueData::SpeedUpSeconds(int seconds) {
    if (!GotJob()) return false;
    // Limited by Timer(): when 60 is asked for and the timer gives 25, all endings move by 25.
    MoveJobs(-std::min(seconds, Timer()));
    return true;
}

// The bonus

// Each offer is a record of its own, since a claim uses its count up.
void ComponentJobQueueData::OfferBonus() {
    // Each finished job starts the window afresh.
    bonusTime = Clocks::Time() + BonusTime;
    bonusActive = true;
    std::erase(bonusOffers, nullptr);
    // The product belongs to drop; bonusOffers only refers to it, which is why entries can become
    // null and are erased above.
    if (Bonus.Data()) bonusOffers.push_back(drop.emplace_back(Make<EntityDrop>(Bonus.Data(), Bonus.Count())));
}

// A bonus that is all there is to claim stays.
void ComponentJobQueueData::CloseBonusWindow() {
    bonusActive = false;
    // The owner that TakeOut returns is discarded here, which destroys the offer.
    if (EntityDrop* offer = BonusDrop(); offer && drop.size() > 1) TakeOut(*offer);
    OnBonusEnd();
}

EntityDrop* ComponentJobQueueData::BonusDrop() const {
    auto offer = std::ranges::find_if(bonusOffers, [](const EntityDrop* product) { return product; });
    return offer == bonusOffers.end() ? nullptr : offer->Get();
}

// Products

Owned<EntityDrop> ComponentJobQueueData::TakeOut(const EntityDrop& product) {
    // Found by address, not by kind. Ownership passes to the caller; a product that isn't in the
    // list gives null.
    auto place = std::ranges::find(drop, &product, &Owned<EntityDrop>::Get);
    if (place == drop.end()) return nullptr;
    Owned<EntityDrop> taken = std::move(*place);
    drop.erase(place);
    return taken;
}

void ComponentJobQueueData::SetDrop(const ItemList& products) {
    drop.clear();
    for (const Item& item : products)
        if (item.Data()) drop.push_back(Make<EntityDrop>(item.Data(), item.Count()));
    TellDropUpdate();
}

void ComponentJobQueueData::ClearDrop() {
    // Does nothing on an empty list, so no update is raised without a change.
    if (GotDrop()) SetDrop({});
}

void ComponentJobQueueData::TellDropUpdate() { Raise(OnDropUpdate, OnGlobalDropUpdate, *this); }

void ComponentJobQueueData::TellIfAllClaimed() {
    if (drop.empty()) Raise(OnDropsClaimed, OnGlobalDropsClaimed, *this);
}

bool ComponentJobQueueData::IsClaimAllowed() {
    // Listeners get the flag by reference and can veto the claim; without any it goes ahead.
    bool allowed = true;
    OnTryClaim(*this, allowed);
    return allowed;
}

ProcessMethod ComponentJobQueueData::Allowed(ProcessMethod method) const {
    return NeedsNoRoom.Any(false, *this) ? ProcessMethod::NoCheck : method;
}

bool ComponentJobQueueData::ClaimDrop(const ClaimOptions& options) {
    return GotDrop() && ClaimDrop(drop.front(), options);
}

bool ComponentJobQueueData::ClaimDrop(EntityDrop* product, const ClaimOptions& options) {
    // Only the address is compared, so null or a pointer to a product that has left the list is
    // refused before anything is read through it.
    if (!FindFirst(drop, [&](const EntityDrop& held) { return &held == product; }) || !IsClaimAllowed()) return false;
    // The kind is copied, because Claim may destroy the product while the loop still needs it to
    // find the next.
    auto isOfItsKind = [kind = product->ID()](const EntityDrop& other) { return other.ID() == kind; };
    // With byType the loop goes on until no product of the kind is left. If one is refused, those
    // claimed before it stay claimed and the result is false.
    for (; product; product = options.byType && !options.one ? FindFirst(drop, isOfItsKind) : nullptr)
        if (!Claim(*product, options.one ? 1 : product->Count, options)) return false;
    return true;
}

bool ComponentJobQueueData::Claim(EntityDrop& product, double units, const ClaimOptions& options) {
    // Comes first, so a refusal for lack of room leaves the product as it was. Without putOnStore
    // the units are only taken off the product, though they still give experience.
    if (options.putOnStore &&
        !Storages().AddItem(product.ID(), units, Entity()->ViewGameObject(), Allowed(options.method), options.display)) {
        Storages().StorageRequestUpgrade(product.ID());
        return false;
    }
    // Claiming 1 of 3 leaves 2 in the list; the product is taken out only when it reaches 0.
    product.Count = std::max(product.Count - units, 0.0);
    // References to it hold until everybody has been told.
    Owned<EntityDrop> usedUp = product.Count == 0 ? TakeOut(product) : nullptr;
    if (double each = product.AsItem()->ExpOnUse; each > 0) GiveExperience(units * each);

    TellDropUpdate();
    Raise(OnDropClaimed, OnGlobalDropClaimed, *this, product);
    TellIfAllClaimed();
    return true;
}

bool ComponentJobQueueData::EnsureRoomForDrop() const {
    if (NeedsNoRoom.Any(false, *this)) return true;
    ItemList products;
    for (const EntityDrop* product : drop) products.push_back(*product);
    // Asks for all products in one list, so the room is judged for them together.
    return Storages().EnsureRoom(products);
}

bool ComponentJobQueueData::ClaimDropAll(const ClaimAllOptions& options) {
    const auto& [onlyAll, factors, display, asked] = options;
    const ProcessMethod method = Allowed(asked);
    // With onlyAll the room is settled before anything moves. Otherwise the loop below stops at
    // the first refusal and keeps what was already stored.
    if (onlyAll && method != ProcessMethod::NoCheck && !EnsureRoomForDrop()) return false;

    bool claimedAny = false;
    while (GotDrop()) {
        EntityDrop& product = *drop.front();
        double count = product.Count * (factors ? ExDictionary::GetOrDefault(*factors, product.ID(), 1.0) : 1);
        if (!Storages().AddItem(product.ID(), count, Entity()->ViewGameObject(), method, display)) break;
        // The factor changes what is stored, not the experience: 3 units with factor 2 add 6 items
        // but give experience for 3.
        if (double each = product.AsItem()->ExpOnUse; each > 0) GiveExperience(product.Count * each);
        // Told while the product is still in the list, unlike in Claim, where a used-up one has
        // already left it.
        Raise(OnDropClaimed, OnGlobalDropClaimed, *this, product);
        TakeOut(product);
        claimedAny = true;
    }
    if (!claimedAny) return false;
    // Raised once for the whole claim and not for each product.
    TellDropUpdate();
    TellIfAllClaimed();
    return true;
}

void ComponentJobQueueData::GiveExperience(double amount) const {
    // Small amounts are raised to 1: 2 units at 0.2 each would give 0.4 and give 1 instead.
    Storages().AddItem(Item::ExperienceID(), std::max(amount, 1.0), Entity()->ViewGameObject(), ProcessMethod::NoCheck);
}

// Waiting places

int ComponentJobQueueData::SlotPrice(int place) const {
    // Only the very next place has a price. With 2 basic places, 3 owned and a maximum of 5, place
    // 4 is priced with i = 2, while place 5 gives -1.
    if (place > queueSlotsMax || place != queueSlots + 1) return -1;
    return Settings().SlotPrice.EvaluateToInt({{"i", place - queueSlotsBasic}});
}

bool ComponentJobQueueData::SlotPurchase() {
    int price = SlotPrice(queueSlots + 1);
    // Also refuses at the maximum, where SlotPrice gives -1, and when the formula yields 0.
    if (price <= 0 || !PayGems(price)) return false;
    ++queueSlots;
    OnQueueUpdate();
    return true;
}

// Can raise the count but not lower it, so places already owned stay.
void ComponentJobQueueData::SetSlotCount(int count) { queueSlots = std::max(queueSlots, TruncateTo<uint8_t>(count)); }

// The saved form

JsonObject ComponentJobQueueData::Serialize() {
    // Null when there is nothing beyond the basic state, so an idle queue adds no data.
    bool gotProducts = GotDrop() || !unknownDrop.empty(), gotPlaces = queueSlots > queueSlotsBasic;
    if (!GotJob() && !gotProducts && !gotPlaces) return nullptr;

    JsonObject json;
    if (GotJob()) json.Set("jb", Saved(jobs));
    // Both lists share one array; loading sorts them again by whether the item is known, so a
    // product can change lists between sessions.
    if (gotProducts) json.Set("dr", Saved(drop, unknownDrop));
    if (gotPlaces) json.Set("s", queueSlots);
    return json;
}

void ComponentJobQueueData::Deserialize(const JsonObject& json) {
    // Each job that ends and each product that is claimed has the listeners look through all the others.
    constexpr size_t mostJobs = UINT8_MAX + 1, mostHeld = 1000;
    // Checked before anything is cleared, so a refusal leaves the queue as it was. 257 jobs are
    // too many, and so are 200 jobs with 801 products.
    const size_t jobCount = json.GetArray("jb").Count(), productCount = json.GetArray("dr").Count();
    if (jobCount > mostJobs || jobCount + productCount > mostHeld)
        throw std::runtime_error(Format("Far too long a queue: {0} jobs and {1} products", jobCount, productCount));

    jobs.clear();
    for (const JsonValue& job : json.GetArray("jb"))
        if (job.IsObject()) jobs.push_back(Make<EntityJob>(job.AsObject()));

    // Unlike the jobs, products that are already there stay when the saved form brings none.
    if (JsonArray products = json.GetArray("dr")) {
        drop.clear();
        unknownDrop.clear();
        for (const JsonValue& saved : products) {
            if (!saved.IsObject()) continue;
            auto product = Make<EntityDrop>(saved.AsObject());
            (product->AsItem() ? drop : unknownDrop).push_back(std::move(product));
        }
    }
    // Without a saved count the basic one is used, and a saved count has to fit the limits as they
    // stand now.
    queueSlots = json.GetWithin("s", queueSlotsBasic, std::min(queueSlotsBasic, queueSlotsMax), queueSlotsMax);
}
