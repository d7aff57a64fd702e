/*
 * Loads a timeline and finds how long it lasts.
 */
#include "engine/anim/Timeline.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Timeline, tracks, length)

Object* Timeline::FindAsset(std::string_view name) { return Assets::Load<Timeline>("timelines", name); }

void Timeline::OnLoaded() {
    // Length goes through the tracks without a null check, so empty entries must go first.
    std::erase_if(tracks, [](const Owned<TimelineTrack>& track) { return !track; });
}

float Timeline::Length() const {
    // A given length wins even where clips run past it.
    if (length) return *length;
    float end = 0;
    for (const auto& track : tracks)
        for (const auto& clip : track->Clips()) end = std::max(end, clip->End());
    return end;
}

}
