#pragma once

#include "presentation/animators/RandomAnimator.h"

namespace once {

// Begins when it wakes and ends for good when its object is hidden.
class RandomAnimator : public ::RandomAnimator {
    OBJECT(RandomAnimator, ::RandomAnimator)
public:
    void OnWake() override { Begin(); }
    void OnStart() override {}
    void OnEnable() override {}
    void OnDisable() override {}
};

}
