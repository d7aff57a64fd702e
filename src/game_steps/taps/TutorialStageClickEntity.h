#pragma once

#include "quests/steps/TutorialStage.h"

// Waits for a tap on one of the entity targets, which can be tapped meanwhile under any restriction. Without targets
// it waits for nothing.
class TutorialStageClickEntity : public TutorialCondition {
    OBJECT(TutorialStageClickEntity, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/OnEntityClick";

    // The tap does nothing else, so the entity's window stays shut.
    bool HighPriority = false;

protected:
    void Begin() override;
    void End() override;

private:
    bool OnSelectFirst(bool isSelf);
};
