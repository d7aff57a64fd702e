#pragma once

#include "engine/anim/TimelineClip.h"

namespace Engine {
class Camera;
}

// Blends the game's camera toward another one, by the weight of its clip.
class TimelineCameraPlayable : public TimelineBehaviour {
public:
    explicit TimelineCameraPlayable(const Camera* target);
    void OnFrame(const TimelineMoment& moment) override;

private:
    Ref<Camera> targetCamera;
};
