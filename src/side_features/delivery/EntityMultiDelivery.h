#pragma once

#include "core/formulas/Expression.h"
#include "core/language/StringLocale.h"
#include "quests/ITaskUser.h"
#include "state/entities/EntityBase.h"

// A building with a row of boxes, each with an order, and a transport that takes them away once all are done.
// It holds the state; MultiDeliveryController changes it.
//
//     "behaviour": { "is": "EntityMultiDelivery", "boxCount": "3", "timeout": ["600", "900"],
//         "deliveryTargets": [ { "TaskId": 6100, "Name": "delivery_harbour" } ] }
class EntityMultiDelivery : public EntityBase, public ITaskUser {
    OBJECT(EntityMultiDelivery, EntityBase)
public:
    // Who gives the orders.
    struct DeliveryTarget {
        RECORD(DeliveryTarget)
        StringLocale Name;
        Ref<Sprite> Image;
        int TaskId = 0;  // the order kind
        int MaxTasks = 1, Level = 1;
    };
    static constexpr int64_t NeverStarted = -1, NoTimer = 0;

    // One slot for each box; a slot without an order is none.
    std::vector<SharedOrder> Requests;
    // Since the rewards were last taken.
    uint8_t DroppedRequests = 0;
    // When the transport is back, on the game clock; a view that sends it for a single order sets this itself.
    int64_t arriveTime = NeverStarted;
    // The free first set has been handed out.
    bool wasFirstTasks = false;

    int BoxCount() const;
    // In seconds; every dropped order moves on to the next of the authored ones.
    int Timeout() const;
    int SecondsTillArrival() const;
    bool IsTimerInProgress() const { return arriveTime > 0 && SecondsTillArrival() > 0; }
    bool IsTimerFinished() const { return arriveTime > 0 && SecondsTillArrival() == 0; }
    Item GetSpeedUpPrice() const;

    TaskData* DefaultRequestGenerator() const;
    TaskData* GetTaskGenerator() override { return DefaultRequestGenerator(); }
    std::vector<SharedOrder> GetTasks() override { return Requests; }

    // Every box is done, or has no order.
    virtual bool IsAllRequestsComplete() const;
    // An order is still open.
    virtual bool IsWaitRequests() const;
    // No order is done yet.
    virtual bool IsWaitAnyRequests() const;
    // No order is open, also when there is none at all.
    virtual bool IsWaitReward() const;

    const std::vector<DeliveryTarget>& DeliveryTargets() const { return deliveryTargets; }
    bool FirstFreeReward() const { return firstFreeReward; }
    bool InstantReward() const { return instantReward; }
    bool UseUniqueRequests() const { return useUniqueRequests; }
    uint8_t NumCycles() const { return numCycles; }

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;

private:
    void OnLoadFinished(Player& loaded, bool);
    int TimeoutAfter(size_t droppedRequests) const;
    void BoundWaits();

    std::vector<DeliveryTarget> deliveryTargets;
    Expression boxCount = "3";        // of L, the player's level
    std::vector<Expression> timeout;  // likewise
    bool firstFreeReward = false;     // the first orders come as done
    bool instantReward = false;       // when the last box is filled, instead of when the transport is back
    bool useUniqueRequests = false;   // no two boxes ask for the same kind,
    uint8_t numCycles = 10;           // as far as so many further tries allow
};
