#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Event.h"
#include "quests/orders/QuestInfo.h"

namespace Engine {
class SceneObject;
}
class EntityBase;
class EntityMultiDelivery;

// Every change of a delivery building's state. A listener looks whether the building is his own.
// Nothing is paid or granted on a friend's farm, nor at home while the player is away on a visit.
class MultiDeliveryController {
public:
    static inline Event<EntityMultiDelivery&> OnGenerate, OnTimerFinished, OnAllRequestComplete, OnInstantComplete;
    // The transport stands in its park again.
    static inline Event<EntityMultiDelivery&> OnTransportInPark;
    static inline Event<EntityMultiDelivery&> OnGetAdsBonus, OnRefreshRequest;
    // A dropped order has left its slot already, a rewarded one leaves it right after.
    static inline Event<EntityMultiDelivery&, const SharedOrder&> OnRequestComplete, OnDropRequest, OnRewardGet;

    // Its player has been loaded. One that needs repair waits for that.
    static void AfterLoadInit(EntityMultiDelivery& ent);

    // Into the empty slots; with force, into all of them.
    static void GenerateRequests(EntityMultiDelivery& ent, std::same_as<bool> auto force) { GenerateAll(ent, force); }
    // A new order into one slot, whatever is there. A literal 0 or 1 is a slot too.
    static void GenerateRequests(EntityMultiDelivery& ent, std::same_as<int> auto index) { GenerateOne(ent, index); }

    // Takes what the order asks for, which is shown leaving from the target. What is missing can be bought.
    static void CompleteRequest(EntityMultiDelivery& ent, const SharedOrder& request, SceneObject* target);
    // Whether a slot held it. The order stays in the book.
    static bool DropRequest(EntityMultiDelivery& ent, const SharedOrder& request);
    // Pays one order's rewards and empties its slot. Rewards that don't fit stay, and a bigger storage is offered.
    static void GetReward(EntityMultiDelivery& ent, const SharedOrder& request, SceneObject* target);

    // Ends the timer for gems, and for nothing.
    static void SpeedUp(EntityMultiDelivery& ent, const Callback<>& onSuccess = {});
    static void InstantComplete(EntityMultiDelivery& ent);

    // Only tell others.
    static void GetAdsBonus(EntityMultiDelivery& ent) { OnGetAdsBonus(ent); }
    static void NeedRefresh(EntityMultiDelivery& ent) { OnRefreshRequest(ent); }
    static void TransportInPark(EntityMultiDelivery& ent) { OnTransportInPark(ent); }

    // Does what is due: tells that the timer has finished, waits for that, or starts it when nothing is open.
    static void CheckState(EntityMultiDelivery& ent);

private:
    static void GenerateAll(EntityMultiDelivery& ent, bool force);
    static void GenerateOne(EntityMultiDelivery& ent, int index);
    static SharedOrder GenerateRequest(EntityMultiDelivery& ent);
    static void MakeUnique(EntityMultiDelivery& ent);
    static void AllRequestComplete(EntityMultiDelivery& ent);
    static void CheckAtArrival(EntityMultiDelivery& ent);

    static void OnRepaired(EntityMultiDelivery* ent, EntityBase& repaired);
    static void OnLevelUp(EntityMultiDelivery* ent);
    static void ResizeAndFill(EntityMultiDelivery& ent);
};
