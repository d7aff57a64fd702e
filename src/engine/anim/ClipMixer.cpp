/*
 * Blends a leading clip over the earlier ones that fade out. Start appends a playback, Advance
 * moves all clocks, collects events and shifts the weights, and AddAsLayer hands the result to a
 * pose. The weights add up to 1 throughout, even when a fade interrupts another.
 */
#include "engine/anim/ClipMixer.h"

#include "engine/scene/Component.h"

namespace Engine {

void ClipEventQueue::SendTo(SceneObject& object) {
    // A receiver that updates the player comes here again, and takes the rest along.
    while (sent < due.size() && !object.IsDestroyed()) due[sent++]->SendTo(object);
    due.clear();
    sent = 0;
}

void ClipMixer::Start(ClipPlayback playback, float fadeSeconds) {
    if (!(fadeSeconds > 0)) playbacks.clear();
    // A state that is asked for again and again in one frame leaves nothing behind.
    std::erase_if(playbacks, [](const ClipPlayback& earlier) { return earlier.weight <= 0; });
    // The first clip has nothing to fade from, so it takes full weight at once.
    playback.weight = playbacks.empty() ? 1 : 0;
    playbacks.push_back(playback);
    fadeLeft = fadeSeconds;
}

void ClipMixer::Advance(float seconds, ClipEventQueue& events) {
    for (ClipPlayback& playback : playbacks) {
        double from = std::exchange(playback.elapsed, playback.elapsed + double(seconds) * playback.speed);
        bool fresh = std::exchange(playback.fresh, false);
        if (playback.clip) events.Gather(*playback.clip, from, playback.elapsed, fresh);
    }
    if (IsFading()) Fade(std::abs(seconds));
}

void ClipMixer::Fade(float seconds) {
    // With 0.4 s left, a step of 0.1 keeps 3/4 of each earlier weight, and a leading weight of 0.2
    // grows to 0.4.
    float kept = std::max(0.f, 1 - seconds / fadeLeft);
    fadeLeft -= seconds;
    float leadingWeight = 1 - (1 - Leading().weight) * kept;
    for (ClipPlayback& playback : playbacks) playback.weight *= kept;
    Leading().weight = leadingWeight;
    if (kept == 0) playbacks.erase(playbacks.begin(), playbacks.end() - 1);
}

void ClipMixer::AddAsLayer(Pose& pose, SceneObject& root) const {
    for (const ClipPlayback& playback : playbacks)
        if (playback.clip) pose.Add(root, *playback.clip, playback.clip->TimeAt(playback.elapsed), playback.weight);
    pose.EndLayer();
}

}
