#pragma once

#include "quests/orders/QuestInfo.h"
#include "quests/steps/TutorialStage.h"

class DeskOrderViewController;
class EntityMultiDelivery;

// Waits for a state of the first delivery building among the targets. Without one it waits for ever.
class TutorialConditionBoardCollected : public TutorialCondition {
    OBJECT(TutorialConditionBoardCollected, TutorialCondition)
public:
    static constexpr std::string_view Name = "Behaviour/EntityBoard_CheckState";

    // Saved scripts keep these values.
    enum class Mode : uint8_t {
        OrderReady = 0,       // an order can be filled
        GotReward = 1,        // the rewards have arrived
        RewardCollected = 2,  // nothing waits to be collected
        QuestDone = 4,        // the next order has been filled
        OnDelivery = 5,       // a post desk's vehicle has come back from its next trip
        IsWait = 7,           // as RewardCollected
        IsRun = 8,            // an order is on its way, or has arrived
    };

    Mode State = Mode::OnDelivery;

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    bool IsAnyReady() const;
    void OnItems();
    void OnTransport(EntityMultiDelivery& building);
    void OnOrder(EntityMultiDelivery& building, const SharedOrder&);
    void OnReturn() { Complete(); }
    void WaitForReturn();

    Ref<EntityMultiDelivery> board;
    Ref<DeskOrderViewController> deskViewController;
};
ENUM(TutorialConditionBoardCollected::Mode, OrderReady, GotReward, RewardCollected, QuestDone, OnDelivery, IsWait,
     IsRun)
