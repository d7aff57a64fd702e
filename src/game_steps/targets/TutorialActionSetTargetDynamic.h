#pragma once

#include "engine/object/Listening.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "quests/steps/TutorialStage.h"

// Makes the dynamic targets of one name the targets: those on an entity's view as entities, the others as objects.
class TutorialActionSetTargetDynamic : public TutorialAction {
    OBJECT(TutorialActionSetTargetDynamic, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/SetTargetDynamic";

    StringHashed TargetName{"testTarget"};
    bool WaitToAppear = true;
    bool ApplyArrow = false;  // at the first
    Vector3 Side{};
    float ArrowRotation = 0;
    bool UseFrame = false;
    bool AutoUpdate = false;  // lists and pointer follow the targets for the rest of the run

protected:
    void Begin() override;
    void End() override;

private:
    void Watch();
    void StopWatching();
    void OnTargetEnabled() { Check(); }
    void OnTargetDisabled(DynamicTarget& target);
    bool Check();
    void PointAt(SceneObject& target);

    // A copy: the registry has dropped a target from its own list by the time it tells of that.
    DynamicTarget::List found;
    Listening heard{this};
};
