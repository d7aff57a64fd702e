#pragma once

#include "quests/steps/ITutorialStageController.h"

// That part of the first object that has one.
template <class T> T* FirstWith(const UITargetList& objects) {
    for (const SceneObject* object : objects)
        if (T* part = object ? object->GetComponent<T>() : nullptr) return part;
    return nullptr;
}
