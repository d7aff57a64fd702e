/*
 * Blends the running clips of a track into one pose on the target's tree, and sends their events
 * once the pose is written. In each frame, clips that end are finished first, then the running
 * ones are added by their fade and applied together. The pose and the event queue live in the
 * mixer and carry over between frames.
 */
#include "engine/anim/AnimationTrack.h"

#include "engine/anim/ClipMixer.h"
#include "engine/object/Fields.h"
#include "engine/scene/Component.h"

namespace Engine {

FIELDS(AnimationTrackClip, clip)
FIELDS(AnimationTrack)

namespace {

class AnimationMixer : public TimelineMixer {
public:
    void Mix(std::span<const TimelineInput> inputs, const TimelineMoment& moment) override {
        SceneObject& target = moment.TargetObject();
        // The old pose belongs to the members of another tree, so a new target starts with a fresh
        // one.
        if (std::exchange(root, &target) != &target) pose = {};
        // Ending clips go first, so that their final values are in place before the running ones
        // blend over them.
        for (const TimelineInput& input : inputs)
            if (input.EndsNow()) Finish(input);
        for (const TimelineInput& input : inputs)
            if (input.IsRunning()) Add(input);
        Apply();
        // Receivers run after the members are written, and so see this frame's values.
        events.SendTo(target);
    }

private:
    // The pose passes over a clip without weight, and one that has faded out would leave a remainder.
    static constexpr float LeastWeight = 1e-9f;

    // Its last pose stands, however the frames fell, and is what the next clip fades in from.
    void Finish(const TimelineInput& input) {
        Add(input);
        Apply();
        // Nothing was added since the Apply() above, so this lets go of the clip's members at the
        // values just written.
        pose.Apply(Pose::Released::Stays);
    }

    void Add(const TimelineInput& input) {
        const AnimationClip* clip = static_cast<const AnimationTrackClip*>(input.clip)->Animation();
        if (!clip || !root) return;
        double clipIn = input.clip->ClipIn();
        pose.Add(*root, *clip, clip->TimeAt(clipIn + input.time), std::max(input.Fade(), LeastWeight));
        // Events use the same offset as the pose. With a clip-in of 0.5, a first step from 0 to
        // 0.1 covers 0.5 to 0.6, and includes 0.5 itself only because the clip begins now.
        events.Gather(*clip, clipIn + input.timeBefore, clipIn + input.time, input.BeginsNow());
    }

    void Apply() {
        pose.EndLayer();
        pose.Apply(Pose::Released::Stays);
    }

    Ref<SceneObject> root;
    Pose pose;
    ClipEventQueue events;
};

}

const AnimationClip* AnimationTrackClip::Animation() const { return clip; }

// What is cut off at the front shortens it: a clip of 3 seconds with a clip-in of 1 lasts 2.
float AnimationTrackClip::NaturalLength() const { return clip ? clip->Length() - ClipIn() : 0; }

std::unique_ptr<TimelineMixer> AnimationTrack::CreateMixer(TimelinePlayer&) const {
    return std::make_unique<AnimationMixer>();
}

}
