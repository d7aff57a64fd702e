/*
 * Turns a clip's JSON into sorted events and one curve for each member, and answers what is due at
 * a given playing time. OnLoaded() does the parsing and settles the length, so it must run before
 * the tracks and times are used. After that, TimeAt() maps elapsed time to a place in the clip,
 * and GatherEvents() lists what lies between two elapsed times. Both count elapsed time from the
 * start of playing, across all rounds of a loop. SendTo() then calls the listed functions by name.
 */
#include "engine/anim/AnimationClip.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/scene/Component.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(AnimationClip, length, loop, ease, tracks, events)

namespace {

using TrackCurve = CurveOf<Vector4>;

// After a long stall a short loop doesn't make up for every round.
constexpr int MostRoundsAtOnce = 8;

// "icon/Image.color.a" gives channel 3, as "a" is at place 7 and 7 % 4 is 3; the rest splits at
// its last dot into path "icon/Image" and member "color". "scale" has no dot and stays whole, with
// channel -1.
void ReadAddress(ClipTrack& track, std::string_view address) {
    if (address.size() > 2 && address[address.size() - 2] == '.') {
        if (size_t letter = std::string_view("xyzwrgba").find(address.back()); letter != address.npos) {
            track.channel = int(letter % 4);
            address.remove_suffix(2);
        }
    }
    size_t dot = address.rfind('.');
    track.path = dot == address.npos ? "" : address.substr(0, dot);
    // Without a dot, npos + 1 wraps to 0 and the whole address is the member.
    track.member = address.substr(dot + 1);
}

// The JSON type decides the meaning: a number, an array of 2 to 4, a text that parses as a colour,
// and otherwise a truth value or an asset name.
void ReadKeyValue(ClipTrack& track, TrackCurve::Key& key, const JsonValue& json, DataReader& reader) {
    if (json.IsNumber()) {
        ReadInto(key.value, json, reader);
    } else if (JsonArray numbers = json.AsArray()) {
        if (!reader.Expect(numbers.Count() >= 2 && numbers.Count() <= 4, json, "2 to 4 numbers")) return;
        for (size_t i = 0; i < numbers.Count(); ++i) ReadInto(key.value[int(i)], numbers[i], reader);
    } else if (auto color = Color::FromText(json.AsText())) {
        key.value = color->Parts();
    } else {
        // Blending two list places or truth values would mean nothing, so these keys step.
        key.approach = TrackCurve::Approach::Step;
        // The size is read before the name is added, so it is the place the name is about to take:
        // the first asset key holds 0, the second 1.
        key.value = Vector4(json.IsBool() ? float(*json.As<bool>()) : float(track.assetNames.size()));
        if (!json.IsBool()) track.assetNames.push_back(json);
    }
}

}

void ClipEvent::ReadData(const JsonValue& json, DataReader& reader) {
    JsonArray parts = json.AsArray();
    // A malformed event returns with an empty function name, by which OnLoaded() later removes it.
    if (!reader.Expect(parts[1].IsText(), json, "an event, as [time, \"Function\"]")) return;
    if (parts[0].AsText() == "end") time = AtEnd;
    else ReadInto(time, parts[0], reader);
    function = parts[1].AsText();
    if (!parts[2].IsObject()) return ReadInto(argument, parts[2], reader);
    for (const auto& [className, name] : parts[2].AsObject())
        argument = Ref<Object>(reader.ReadReference(name, className));
}

void ClipEvent::SendTo(SceneObject& object) const {
    bool received = false;
    // By place, since a receiver may add and remove components.
    for (size_t i = 0; i < object.Components().size(); ++i) {
        Component& component = *object.Components()[i];
        const MethodInfo* method = component.DynamicType().FindMethod(function);
        if (!method) continue;
        received = true;
        // The argument is passed only to a method that takes one, so the same event can serve both
        // forms.
        Guarded(&component, [&] { CallByName(component, function, {&argument, method->arguments ? 1u : 0u}); });
        // A destroyed component is taken to have left the list, so the next one now has its place.
        // At 0 the index wraps round, and the loop's increment brings it back to 0.
        if (component.IsDestroyed()) --i;
    }
    // The flag stays with the event, so an unheard one warns once and not in every round.
    if (!received && !std::exchange(missed, true))
        Log::Warning(Format("Nobody receives the clip event {0}", function), &object);
}

Object* AnimationClip::FindAsset(std::string_view name) { return Assets::Load<AnimationClip>("clips", name); }

void AnimationClip::OnLoaded() {
    DataReader reader;
    float last = 0;
    parsedTracks.clear();
    for (const auto& [address, keys] : tracks) {
        ClipTrack track{.source = keys};
        ReadAddress(track, address);
        track.curve.ReadKeys(keys, reader, ease, [&](TrackCurve::Key& key, const JsonValue& value) {
            ReadKeyValue(track, key, value, reader);
        });
        last = std::max(last, track.curve.EndTime());
        if (!track.curve.IsEmpty()) parsedTracks.push_back(std::move(track));
    }

    std::erase_if(events, [](const ClipEvent& event) { return event.function.empty(); });
    // Events at the same time keep the order in which they were written.
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    for (const ClipEvent& event : events)
        if (event.time != ClipEvent::AtEnd) last = std::max(last, event.time);
    // "end" is left out of the length because its marker is the largest float; the clamp below
    // then moves it to the real end. With the last key at 0.25 and no length given, both the
    // length and "end" become 0.25.
    if (length <= 0) length = last;
    for (ClipEvent& event : events) event.time = Clamp(event.time, 0, length);
}

float AnimationClip::TimeAt(double elapsed) const {
    // At length 2, an elapsed 5 gives 5 - 2 * 2 = 1 when looping, and 2 when not. IsLooping()
    // requires a length above 0, so the division never meets a zero.
    return float(IsLooping() ? elapsed - std::floor(elapsed / length) * length : Clamp(elapsed, 0, length));
}

// The start is excluded and the end included, so calls that continue where the last one stopped
// report an event once. With length 2 and an event at 0.5, going from 1.8 to 4.6 looks at moments
// 0.5, 2.5 and 4.5 and reports the last two.
void AnimationClip::GatherEvents(double from, double to, bool includeFrom, std::vector<const ClipEvent*>& due) const {
    if (events.empty()) return;
    int64_t lastRound = IsLooping() ? FloorTo<int64_t>(to / length) : 0;
    // The search begins no more than eight rounds before the last. A clip that doesn't loop has
    // only round 0.
    int64_t firstRound = IsLooping() ? std::max(FloorTo<int64_t>(from / length), lastRound - MostRoundsAtOnce) : 0;
    for (int64_t round = firstRound; round <= lastRound; ++round)
        for (const ClipEvent& event : events) {
            double moment = double(round) * length + event.time;
            if ((moment > from || (includeFrom && moment == from)) && moment <= to) due.push_back(&event);
        }
}

}
