#pragma once

#include "engine/anim/TimelineTrack.h"

namespace Engine {

// Shows its object during its clips, and hides it between them.
class ActivationTrack : public TimelineTrack {
    OBJECT(ActivationTrack, TimelineTrack)
public:
    std::unique_ptr<TimelineMixer> CreateMixer(TimelinePlayer& player) const override;

private:
    std::optional<bool> activeAfterwards;  // without it, the object stays as the timeline leaves it
};

}
