/*
 * Turns the state of a track's clips into the active flag of its target object, through a mixer
 * made for each CreateMixer call.
 */
#include "engine/anim/ActivationTrack.h"

#include "engine/object/Fields.h"
#include "engine/scene/Component.h"

namespace Engine {

FIELDS(ActivationTrack, activeAfterwards)

namespace {

class ActivationMixer : public TimelineMixer {
public:
    explicit ActivationMixer(std::optional<bool> afterwards) : afterwards(afterwards) {}

    void Mix(std::span<const TimelineInput> inputs, const TimelineMoment& moment) override {
        // Overlapping clips count as one, and with no inputs at all the object is hidden.
        moment.TargetObject().SetActive(std::ranges::any_of(inputs, &TimelineInput::IsRunning));
    }
    void OnStop(const TimelineMoment& moment) override {
        // An explicit false hides the object, while an unset value leaves it untouched.
        if (afterwards) moment.TargetObject().SetActive(*afterwards);
    }

private:
    std::optional<bool> afterwards;
};

}

std::unique_ptr<TimelineMixer> ActivationTrack::CreateMixer(TimelinePlayer&) const {
    return std::make_unique<ActivationMixer>(activeAfterwards);
}

}
