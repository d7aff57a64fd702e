#pragma once

#include "core/formulas/Expression.h"
#include "entities/repair/EntityUnlockable.h"
#include "quests/ITaskUser.h"

class Tasks;
class Vehicle;

// A notice board with a row of item orders. A filled one sends its vehicle to the order's destination. Its pay then
// waits in a pile for a tap, or comes at once. A rejected one blocks its place for a while.
//
//     "behaviour": { "is": "EntityBoard", "RequiredLevel": 2, "taskGenerator": 5600, "DoPendRewards": true,
//                    "PossibleTargets": [{ "Name": "harbour", "Image": "boat", "Position": [0, 0, -40], "TaskId": 5601
//                    }] }
class EntityBoard : public EntityUnlockable, public ITaskUser {
    OBJECT(EntityBoard, EntityUnlockable)
public:
    struct DeliveryTarget {
        RECORD(DeliveryTarget)

        StringLocale Name;
        Ref<Sprite> Image;
        Vector3 Position;  // where the vehicle is sent
        int TaskId = 0;    // an order kind; for one that there isn't, the board's own stands in
        int MaxTasks = 1;  // at a time
        int Level = 1;
    };

    // Of L, the level of its player: the places, and the seconds for which a rejected order keeps its own.
    Expression taskCount = "min(9, 2 + L * 0.25)", questRejectWait = "60 * L";
    bool DoPendRewards = false;
    std::vector<DeliveryTarget> PossibleTargets;

    // The places, in the order in which they are shown; an empty one holds none.
    std::vector<SharedOrder> Tasks;
    // The pile, with one stack for each kind.
    ItemList Rewards;
    // None without a view.
    Ref<::Vehicle> Vehicle;

    // Before the vehicle is sent.
    Event<EntityBoard&, const SharedOrder&> OnQuestComplete;
    Event<EntityBoard&, const SharedOrder&> OnQuestRejected;
    // A place got a new order.
    Event<EntityBoard&> OnGenerateTasks;
    // The vehicle came home.
    Event<> OnAvailable;
    // Around the payment of rewards, or the attempt.
    Event<> OnBeforeCollectReward;
    Event<bool> OnCollectReward;
    // The subscriber shows something, and then runs the action.
    Event<const Callback<>&> OnAdsWatched;

    virtual int TaskCount() const;
    int64_t RejectTime() const;
    TaskData* TaskGenerator() const;
    // None for an order that no destination gives.
    const DeliveryTarget* TargetOf(const QuestInfo& order) const;
    // The vehicle is at home, or there is none.
    bool IsAvailable() const;
    bool GotRewards() const { return !Rewards.empty(); }
    // By how much a booster raises the pile; what is paid at once isn't raised.
    float PileFactor() const;

    TaskData* GetTaskGenerator() override { return TaskGenerator(); }
    std::vector<SharedOrder> GetTasks() override { return Tasks; }

    // For the local player and orders that hang here; for all others nothing happens.

    bool CanCompleteQuest(const SharedOrder& order) const;
    // What is missing may be bought, so it may be filled later or never.
    void TryCompleteQuest(SharedOrder order);
    bool TryRejectQuest(SharedOrder order);
    // Ends a rejected order's wait, for premium currency.
    void SpeedUp(SharedOrder order);
    // 0 for an order that doesn't wait.
    int64_t SecondsLeft(const QuestInfo& order) const;
    int SpeedUpPrice(const QuestInfo& order) const;

    // Whether the tap is used up.
    virtual bool Clicked(bool isSelf);
    // Pays the pile, when the vehicle is at home and the storages have room.
    bool TakeRewards();

    void PlayAdsEffect(const Callback<>& action) { OnAdsWatched(action); }
    // In place of the present pile.
    void PlayFirstApperance(const ItemList& items);

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void Start() override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    void OnUnlocked() override { GenerateTasks(true); }

private:
    ::Tasks& OrderBook() const;
    SceneObject* VehicleObject() const;
    double OfLevel(const Expression& formula) const;
    bool IsOffered(const SharedOrder& order) const;

    // Fills the empty places. The flag first gives up all orders that may be skipped.
    void GenerateTasks(bool rejectOld);
    SharedOrder MakeOrder();
    bool FreeTarget(const DeliveryTarget& target) const;
    bool RemoveEnded(bool& isAnyWaiting);
    void Replace(const SharedOrder& order);

    void Pay(const SharedOrder& order);
    void Exchange(const SharedOrder& order);
    void DoCompleteQuest(const SharedOrder& order);
    ItemList RaisedRewards() const;

    void OnLvlUP(Player& player);
    void CallAvailable() { OnAvailable(); }
    Routine RQuestWaiter();

    int taskGenerator = 0;
    RoutineHandle rejectionWaiter;
};
