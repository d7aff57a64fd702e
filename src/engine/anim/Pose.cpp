/*
 * Mixes the values of clips in three stages. Add evaluates a clip's tracks and averages them by
 * weight within a layer, EndLayer lays that average over the result of the layers below, and Apply
 * writes the result to the objects. Slots carry the state between these calls, one for each
 * animated member, and clips that move the same member share one. Bindings remember by clip id
 * which slots its tracks lead to, so one pose serves one root until Rebind.
 */
#include "engine/anim/Pose.h"

#include "engine/object/DataReader.h"
#include "engine/scene/Component.h"
#include "engine/scene/TreePath.h"
#include "engine/system/Log.h"

namespace Engine {

float Pose::Slot::Towards(float from, float to, float share) const {
    // A full share must not depend on the old value, which may be a leftover from an earlier
    // frame.
    if (share >= 1) return to;
    if (member.Jumps()) return share < 0.5f ? from : to;
    return member.IsAngles() ? LerpAngle(from, to, share) : Lerp(from, to, share);
}

void Pose::Slot::Add(int channel, float value, float weight) {
    layerWeight[channel] += weight;
    // A running average: 10 with weight 1, then 20 with weight 3, gives a share of 0.75 and so
    // 17.5. The first clip has share 1, which is why the layer's values needn't be cleared.
    layer[channel] = Towards(layer[channel], value, weight / layerWeight[channel]);
}

void Pose::Slot::EndLayer() {
    for (int channel = 0; channel < 4; ++channel) {
        // Cleared here so that the next layer starts its own average.
        float weight = std::exchange(layerWeight[channel], 0);
        if (weight <= 0) continue;
        // The first layer to touch a channel starts from the rest value. That is read only if
        // clips didn't hold the channel at the last Apply, or their own output would become the
        // rest value.
        if (!std::exchange(written[channel], true)) {
            // Angles can't be read back one by one as they were written, so all three are noted together.
            if (member.IsAngles() && !glm::any(held)) rest = member.Read();
            else if (!member.IsAngles() && !held[channel]) rest[channel] = member.Read()[channel];
            result[channel] = rest[channel];
        }
        // Rest 0 under a layer of 10 with weight 0.25 gives 2.5. A total weight of 1 or more hides
        // what is below.
        result[channel] = Towards(result[channel], layer[channel], weight);
    }
}

void Pose::Add(SceneObject& root, const AnimationClip& clip, float time, float weight) {
    // A weight of 0 would also divide by zero in the slot's average.
    if (weight <= 0) return;
    for (const auto& [track, place, assetNumbers] : BindingOf(root, clip).tracks) {
        Vector4 value = track->curve.Evaluate(time);
        // The curve of an asset track holds places in its list of names; here they become the
        // member's numbers for those assets.
        if (!assetNumbers.empty()) value = Vector4(assetNumbers[Clamp(int(value.x), 0, int(assetNumbers.size()) - 1)]);
        if (track->channel >= 0) slots[place].Add(track->channel, value.x, weight);
        else
            for (int channel = 0; channel < 4; ++channel) slots[place].Add(channel, value[channel], weight);
    }
}

void Pose::EndLayer() {
    for (Slot& slot : slots)
        if (slot.member.Exists()) slot.EndLayer();
}

void Pose::Apply(Released released) {
    // By place: showing an object runs its hooks, and those may play further clips.
    for (size_t i = 0; i < slots.size(); ++i) {
        Slot& slot = slots[i];
        // Both are moved on before Write, so a hook that animates again from inside it finds the
        // slot settled.
        glm::bvec4 written = std::exchange(slot.written, {}), wasHeld = std::exchange(slot.held, written);
        if (released == Released::Stays) wasHeld = {};
        if (!slot.member.Exists() || !glm::any(written || wasHeld)) continue;
        // Channels that clips have let go return to rest, while those they never held keep their
        // present value. Angles take all three from rest.
        Vector4 untouched = slot.member.IsAngles() ? slot.rest : glm::mix(slot.member.Read(), slot.rest, wasHeld);
        slot.member.Write(glm::mix(untouched, slot.result, written));
    }
}

const Pose::Binding& Pose::BindingOf(SceneObject& root, const AnimationClip& clip) {
    // The reference holds only until another clip is bound, since the vector may grow.
    if (auto known = std::ranges::find(bindings, clip.Id(), &Binding::clip); known != bindings.end()) return *known;
    Binding binding{clip.Id()};
    binding.tracks.reserve(clip.Tracks().size());
    if (slots.empty()) slots.reserve(clip.Tracks().size());
    for (const ClipTrack& track : clip.Tracks()) {
        if (auto bound = Bind(root, track)) binding.tracks.push_back(std::move(*bound));
        else if (!std::exchange(track.missed, true))
            Log::Warning(Format("{0}: no \"{1}.{2}\" to animate with these keys", track.source.Place(), track.path,
                                track.member),
                         &root);
    }
    return bindings.emplace_back(std::move(binding));
}

std::optional<Pose::BoundTrack> Pose::Bind(SceneObject& root, const ClipTrack& track) {
    Object* target = track.path.empty() ? &root : TreePath::Address(root, track.path).target;
    const FieldInfo* field = target ? target->DynamicType().FindField(track.member) : nullptr;
    auto member = field ? AnimatedMember::Of(*target, *field) : std::nullopt;
    // Asset names and a reference member must come together; either one alone can't be animated.
    if (!member || member->IsReference() == track.assetNames.empty()) return {};

    auto slot = std::ranges::find_if(slots, [&](const Slot& known) { return known.member.IsSameAs(*member); });
    if (slot == slots.end()) slot = slots.insert(slot, Slot{std::move(*member)});

    // A place rather than a pointer, because slots may move as more are added. The track is a
    // pointer, so the clip must outlive its binding.
    BoundTrack bound{&track, size_t(slot - slots.begin())};
    DataReader reader;
    for (const JsonValue& name : track.assetNames) {
        Ref<Object> asset;  // all references are alike inside
        field->read(&asset, name, reader);
        bound.assetNumbers.push_back(slot->member.NumberOf(asset));
    }
    reader.Finish();
    return bound;
}

}
