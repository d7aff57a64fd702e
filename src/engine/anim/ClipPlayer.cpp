/*
 * Plays named clips on an object through a ClipMixer. CrossFade starts a clip, and OnAnimate then
 * advances the mixer each time, applies the pose and sends the events last. A playback knows its
 * clip by the place of the name in `clips`, so that map must not change while something plays.
 */
#include "engine/anim/ClipPlayer.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(ClipPlayer, clips, defaultClip, playAutomatically)

int ClipPlayer::PlaceOf(std::string_view name) const { return int(std::distance(clips.begin(), clips.find(name))); }

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
    auto found = clips.find(name);
    if (found == clips.end() || !found->second) {
        if (missed.emplace(name).second) Log::Warning(Format("There is no clip \"{0}\"", name), this);
        return false;
    }
    // Asking again for the leading clip doesn't restart it, unless it has ended and is only held
    // by an unfinished fade.
    if (IsPlaying() && mixer.Leading().state == PlaceOf(name) && !mixer.Leading().HasEnded()) return true;
    auto speed = speeds.find(name);
    mixer.Start({.clip = found->second, .state = PlaceOf(name), .speed = speed == speeds.end() ? 1 : speed->second},
                seconds);
    // Who starts a clip late in the frame must not see the old pose drawn once more.
    if (IsActiveAndEnabled()) Sample();
    return true;
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
    // An unknown name gets the place past the end, which no playback has.
    return std::ranges::count(mixer.All(), PlaceOf(name), &ClipPlayback::state) > 0;
}

float ClipPlayer::Length(std::string_view name) const {
    auto found = clips.find(name);
    return found != clips.end() && found->second ? found->second->Length() : 0;
}

float ClipPlayer::Time(std::string_view name) const {
    auto playback = std::ranges::find(mixer.All(), PlaceOf(name), &ClipPlayback::state);
    return playback == mixer.All().end() ? 0 : float(playback->elapsed);
}

void ClipPlayer::SetTime(std::string_view name, float seconds) {
    for (ClipPlayback& playback : mixer.All())
        if (playback.state == PlaceOf(name)) playback.elapsed = seconds;
}

void ClipPlayer::SetSpeed(std::string_view name, float speed) {
    speeds[std::string(name)] = speed;
    for (ClipPlayback& playback : mixer.All())
        if (playback.state == PlaceOf(name)) playback.speed = speed;
}

void ClipPlayer::OnEnable() {
    if (IsPlaying()) Sample();
    else if (playAutomatically && !defaultClip.empty()) Play(defaultClip);
}

void ClipPlayer::OnDisable() {
    // If only the component is disabled, the playbacks stay and OnEnable takes them up again.
    if (!GetObject().IsActiveInScene()) Stop();
}

void ClipPlayer::OnAnimate() {
    if (!IsPlaying()) return;
    mixer.Advance(Clock::Delta(), events);
    Sample();
    // The last pose has been applied by now. Stopping comes before the events, so a clip that a
    // receiver starts isn't cleared again.
    if (mixer.All().size() == 1 && mixer.Leading().HasEnded()) Stop();
    events.SendTo(GetObject());
}

void ClipPlayer::Sample() {
    mixer.AddAsLayer(pose, GetObject());
    pose.Apply(Pose::Released::Stays);
}

}
