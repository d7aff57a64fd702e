#pragma once

#include "quests/steps/TutorialStage.h"

class UIClickTrigger;

// Waits for a tap on one of the interface targets, which can be tapped meanwhile under any restriction.
class TutorialConditionClickUI : public TutorialCondition {
    OBJECT(TutorialConditionClickUI, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/UIClicked";

protected:
    void Begin() override;
    void End() override;

private:
    void OnClick();

    std::vector<Ref<UIClickTrigger>> triggers;
};
