#pragma once

#include "presentation/drops/DropAnimator.h"

// What a rule of the DropAnimator plays. It puts itself away when it is over.
class IDropAnimation {
public:
    virtual SceneObject& GameObject() const = 0;
    // The rule that started it.
    virtual const DropAnimator::Settings* Settings() const = 0;
    virtual void SetSettings(const DropAnimator::Settings* rule) = 0;
    // The count is signed. Each of the pointers may be null.
    virtual void Play(ItemData* kind, double count, DisplayType type, SceneObject* start, SceneObject* end,
                      ResourceIndicator* indicator) = 0;

protected:
    ~IDropAnimation() = default;
};
