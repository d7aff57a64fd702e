#pragma once

#include "presentation/appearance/AnimJumping.h"

// A present under the tree: it hops with a loose lid, which flies off when it opens.
class ChristmasTreePresent : public AnimJumping {
    OBJECT(ChristmasTreePresent, AnimJumping)
public:
    // To wait for; none while it isn't seen.
    RoutineHandle OpenUp();

    void OnWake() override;
    void OnEnable() override;

private:
    void Rest();
    Routine Opening();
    void ThrowLid();

    Ref<SceneObject> Top;  // the lid

    Vector3 bodyPlace, topPlace, topScale{1};
};
