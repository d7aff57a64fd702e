#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/entities/EntityBase.h"

// That part of each entity target's view and of each other target, where there is one.
template <class T> std::vector<T*> TargetParts(TutorialStage& step) {
    std::vector<T*> found;
    for (const EntityBase* entity : step.Targets())
        if (T* part = entity ? entity->GetViewComponent<T>() : nullptr) found.push_back(part);
    for (const SceneObject* object : step.UITargets())
        if (T* part = object ? object->GetComponent<T>() : nullptr) found.push_back(part);
    return found;
}
