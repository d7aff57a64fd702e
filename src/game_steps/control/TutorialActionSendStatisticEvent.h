#pragma once

#include "quests/steps/TutorialStage.h"

// Tells the statistics that the script has come this far.
class TutorialActionSendStatisticEvent : public TutorialAction {
    OBJECT(TutorialActionSendStatisticEvent, TutorialAction)
public:
    static constexpr std::string_view Name = "Statistic/SendEvent";

    std::string eventName;

protected:
    void Begin() override;
};
