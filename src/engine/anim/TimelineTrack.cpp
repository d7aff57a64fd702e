/*
 * Reads a track's clips from its data, sorted by start, and computes how much a clip's fades leave
 * of it.
 */
#include "engine/anim/TimelineTrack.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(TimelineTrack, target, clips)

float TimelineInput::Fade() const {
    // A fade of 2 at time 0.5 gives 0.25; without a fade it is 1.
    float in = fadeIn > 0 ? time / fadeIn : 1;
    float out = fadeOut > 0 ? (clip->Length() - time) / fadeOut : 1;
    return Clamp01(std::min(in, out));
}

void TimelineTrack::OnLoaded() {
    DataReader reader;
    parsedClips.clear();
    reader.Expect(clips.IsArray() || clips.IsNull(), clips, "a list");
    for (const JsonValue& json : clips.AsArray())
        if (Object* clip = reader.CreateObject(json, ClipType().name))
            reader.ReadObject(*parsedClips.emplace_back(static_cast<TimelineClip*>(clip)), json);
    reader.Finish();
    // Clips with equal starts keep the order of the data.
    std::ranges::stable_sort(parsedClips, {}, [](const Owned<TimelineClip>& clip) { return clip->Start(); });
}

}
