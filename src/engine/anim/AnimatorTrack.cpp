/*
 * Lets a timeline clip start an animator state. CreateBehaviour copies the state name and the fade
 * into an EnterState, which looks for the animator only when it begins to play, and does nothing
 * if there is none.
 */
#include "engine/anim/AnimatorTrack.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(AnimatorTrackClip, state)
FIELDS(AnimatorTrack)

namespace {

class EnterState : public TimelineBehaviour {
public:
    EnterState(std::string state, float fade) : state(std::move(state)), fade(fade) {}

    void OnPlay(const TimelineMoment& moment) override {
        if (auto* animator = moment.TargetObject().GetComponentBelow<Animator>(true))
            animator->CrossFadeInFixedTime(state, fade);
    }

private:
    std::string state;
    float fade;
};

}

std::unique_ptr<TimelineBehaviour> AnimatorTrackClip::CreateBehaviour(TimelinePlayer&) const {
    return std::make_unique<EnterState>(state, FadeIn());
}

}
