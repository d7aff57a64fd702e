/*
 * Declares a step that listens to item updates from Begin on and judges them by id and change.
 */
#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/items/PlayerItems.h"

// Waits until anybody gains anything but experience.
class TutorialConditionAnyCollected : public TutorialCondition {
    OBJECT(TutorialConditionAnyCollected, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/AnyItemCollected";

protected:
    void Begin() override;

private:
    // Has to take the event's whole argument list, though two of the values decide.
    void OnItemUpdated(Player& player, int id, double change, SceneObject* source, DisplayType display, bool isFirst);
};
