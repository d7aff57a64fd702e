#pragma once

#include "entities/construction/TentShape.h"

class AnimatorEventReciever;
class TentViewController;

// On each of the templates that a TentViewController chooses from. Its opening must send the event "OpenTent" at the
// moment in which the building is to appear.
class TentPrefabController : public TentShape {
    OBJECT(TentPrefabController, TentShape)
public:
    void Init(TentViewController& view, Vector3 footprint);
    // The footprint that it was made for, whichever it was given.
    Vector3 Size() const { return defaultSize; }

private:
    void OnAnimatorEvent(const std::string& name);

    Ref<AnimatorEventReciever> eventReciever;
    Ref<TentViewController> owner;
};
