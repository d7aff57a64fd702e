#pragma once

#include "quests/steps/TutorialStage.h"

class VirtualGood;

// Waits until a bundle of the bank is bought.
class TutorialConditionBundleByed : public TutorialCondition {
    OBJECT(TutorialConditionBundleByed, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/BundleByed";

    std::string bundle;  // its tag

protected:
    void Begin() override;

private:
    void OnPurchased(VirtualGood& good);
};
