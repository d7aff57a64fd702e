/*
 * Joins both kinds of target into one list without null entries, so callers can use each object
 * unchecked.
 */
#include "game_steps/visuals/TargetObjects.h"

#include "state/entities/EntityBase.h"

UITargetList TargetObjects(TutorialStage& step) {
    UITargetList found;
    for (const EntityBase* entity : step.Targets())
        if (entity && entity->ViewObject()) found.push_back(entity->ViewGameObject());
    // The member pointer is the predicate: a null one counts as false.
    std::ranges::copy_if(step.UITargets(), std::back_inserter(found), &Ref<SceneObject>::Get);
    return found;
}
