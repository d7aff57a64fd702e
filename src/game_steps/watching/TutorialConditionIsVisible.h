#pragma once

#include "quests/steps/TutorialStage.h"

class EntityView;

// Waits until the entity targets are seen, or until they aren't.
class TutorialConditionIsVisible : public TutorialCondition {
    OBJECT(TutorialConditionIsVisible, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/IsVisible";

    bool RequiredVisible = true, AnyIsFine = true;

protected:
    void Begin() override;

private:
    bool Holds(const EntityView* leaving = nullptr);
    void OnVisibility(EntityView& view, bool shown);
};
