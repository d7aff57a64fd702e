#pragma once

#include "engine/anim/AnimatedMember.h"
#include "engine/anim/AnimationClip.h"

namespace Engine {

// Blends clips into the members of one tree: Add those of a layer, EndLayer, the next layer over it, then Apply.
// What a member held before clips took it over is its rest value, which fills the weight that they leave.
class Pose {
public:
    // What becomes of a member that no clip writes any more.
    enum class Released { Stays, Rests };

    void Add(SceneObject& root, const AnimationClip& clip, float time, float weight);
    void EndLayer();
    void Apply(Released released);

    // For a tree whose objects were exchanged: paths are looked up anew.
    void Rebind() { bindings.clear(); }

private:
    struct Slot {
        void Add(int channel, float value, float weight);
        void EndLayer();
        float Towards(float from, float to, float share) const;

        AnimatedMember member;
        Vector4 rest, result, layer, layerWeight;
        glm::bvec4 written, held;  // by the clips that are being added, and by those that were last applied
    };
    struct BoundTrack {
        const ClipTrack* track;
        size_t slot;
        std::vector<float> assetNumbers;
    };
    struct Binding {
        uint64_t clip;
        std::vector<BoundTrack> tracks;
    };

    const Binding& BindingOf(SceneObject& root, const AnimationClip& clip);
    std::optional<BoundTrack> Bind(SceneObject& root, const ClipTrack& track);

    std::vector<Slot> slots;
    std::vector<Binding> bindings;
};

}
