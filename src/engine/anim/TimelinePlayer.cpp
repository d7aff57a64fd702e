/*
 * Plays a timeline by advancing its tracks once in each OnAnimate, until the time reaches the
 * length. All that belongs to one playing sits in a Playback, and having one is what counts as
 * playing. Tracks and listeners may call Play or Stop from inside these methods, so each method
 * detaches or copies the shared pointer before it calls out. Bindings and past warnings outlive a
 * playing.
 */
#include "engine/anim/TimelinePlayer.h"

#include "engine/anim/Timeline.h"
#include "engine/anim/TrackPlayback.h"
#include "engine/object/Fields.h"
#include "engine/scene/TreePath.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(TimelinePlayer, timeline, playAutomatically)

struct TimelinePlayer::Playback {
    std::vector<TrackPlayback> tracks;
    float length = 0, time = 0;
    // Set by the first OnAnimate, which shows time 0 instead of adding the frame's delta.
    bool begun = false;
};

Timeline* TimelinePlayer::GetTimeline() const { return timeline; }

void TimelinePlayer::SetTimeline(Timeline* value) {
    // Setting the same timeline again doesn't interrupt it.
    if (timeline == value) return;
    Stop();
    timeline = value;
}

void TimelinePlayer::Play() {
    if (playback) return;
    auto next = std::make_shared<Playback>();
    if (timeline) {
        next->length = timeline->Length();
        for (const auto& track : timeline->Tracks()) next->tracks.emplace_back(*track, *this);
    } else {
        // The playback stays empty with length 0, so the next OnAnimate ends it and OnStopped
        // still comes.
        WarnOnce("There is no timeline to play");
    }
    playback = std::move(next);
}

void TimelinePlayer::Play(Timeline* value) {
    SetTimeline(value);
    Play();
}

void TimelinePlayer::Stop() {
    // Taken away first, so that a Stop from inside a track finds nothing left to do, and a
    // listener may start anew.
    auto ended = std::exchange(playback, nullptr);
    if (!ended) return;
    // Tracks that never had a frame have nothing to stop, but OnStopped is raised all the same.
    if (ended->begun)
        for (TrackPlayback& track : ended->tracks)
            Guarded(this, [&] { track.Stop(Binding(track.Track()), ended->time); });
    OnStopped(*this);
}

float TimelinePlayer::Time() const { return playback ? playback->time : 0; }

Object* TimelinePlayer::Binding(const TimelineTrack& track) {
    // A failed lookup is kept as null too, so the path isn't walked again every frame. SetBinding
    // replaces either.
    auto [entry, isNew] = bindings.try_emplace(track.Id());
    if (!isNew) return entry->second;
    const std::string& path = track.TargetPath();
    entry->second = path.empty() ? &GetObject() : TreePath::Address(GetObject(), path).target;
    if (!entry->second) WarnOnce(Format("There is no \"{0}\" to bind a track to", path));
    return entry->second;
}

void TimelinePlayer::SetBinding(const TimelineTrack& track, Object* target) { bindings[track.Id()] = target; }

Object* TimelinePlayer::Resolve(std::string_view path, std::string_view className) {
    SceneObject* object = TreePath::Walk(&GetObject(), path);
    Object* found = object ? object->As(className) : nullptr;
    if (!found) WarnOnce(Format("There is no {0} at \"{1}\"", className, path));
    return found;
}

void TimelinePlayer::WarnOnce(const std::string& text) {
    if (warnings.insert(text).second) Log::Warning(text, this);
}

void TimelinePlayer::OnEnable() {
    if (playAutomatically) Play();
}

void TimelinePlayer::OnDisable() { Stop(); }

void TimelinePlayer::OnAnimate() {
    // This copy keeps the tracks alive if one of them stops the playing during the loop.
    auto current = playback;
    if (!current) return;
    // Held at the length, so the last frame shows the exact end: 0.98 plus 0.03 in a timeline of 1
    // second gives 1.
    if (std::exchange(current->begun, true)) current->time = std::min(current->time + Clock::Delta(), current->length);
    bool isLastFrame = current->time >= current->length;
    // A track that fails must not keep the timeline from its end, for which somebody waits.
    for (TrackPlayback& track : current->tracks)
        if (Object* target = playback == current ? Binding(track.Track()) : nullptr)
            Guarded(this, [&] { track.Advance(*target, current->time, isLastFrame); });
    // If a track has started another playing meanwhile, that one must not be stopped in its place.
    if (isLastFrame && playback == current) Stop();
}

}
