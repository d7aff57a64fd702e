/*
 * Joins a component's settings to the voices that the mixer plays: one for its own clip, and a
 * list of others for one-shots. Volume, pan and place are worked out together in ApplyGains, which
 * sets the same left and right gains on them all. It runs before each start, on a change of volume
 * or pan, and every late frame for a source with a place.
 */
#include "engine/sound/AudioSource.h"

#include "engine/object/Fields.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/Mixer.h"

namespace Engine {

FIELDS(AudioSource, playOnEnable, spatialBlend, minDistance, maxDistance, clip, volume, pitch, pan, loop)

void AudioSource::OnWake() {
    // Hands the voice the values of the fields. Volume and pan reach it later, when a start
    // applies the gains.
    SetClip(clip);
    SetPitch(pitch);
    SetLoop(loop);
}

void AudioSource::OnEnable() {
    if (playOnEnable) Play();
}

void AudioSource::OnLateFrame() {
    if (spatialBlend > 0) ApplyGains();
}

void AudioSource::SetClip(AudioClip* value) {
    clip = value;
    // This may read the file. A damaged clip gives null, and the voice then ignores a start.
    voice.SetSamples(value ? value->Data() : nullptr);
}

void AudioSource::SetVolume(float value) {
    volume = value > 0 ? std::min(value, 1.f) : 0;
    ApplyGains();
}

void AudioSource::SetPitch(float value) { voice.SetPitch(pitch = value); }
void AudioSource::SetLoop(bool value) { voice.SetLoop(loop = value); }

void AudioSource::SetPan(float value) {
    pan = Clamp(value, -1, 1);
    ApplyGains();
}

void AudioSource::Play(double delay) { PlayScheduled(Mixer::Now() + delay); }

void AudioSource::PlayScheduled(double time) {
    if (!IsActiveAndEnabled()) return;
    ApplyGains();
    voice.PlayAt(time);
}

void AudioSource::Stop() {
    voice.Stop();
    oneShots.clear();
}

void AudioSource::PlayOneShot(AudioClip& shot) {
    if (!IsActiveAndEnabled()) return;
    // Finished shots are dropped here, at the next one. The mixer holds the voices' addresses,
    // which a list leaves unchanged as others come and go.
    oneShots.remove_if([](const Voice& earlier) { return !earlier.IsPlaying(); });
    Voice& added = oneShots.emplace_back();
    added.SetSamples(shot.Data());
    added.SetPitch(pitch);
    ApplyGains();
    // Time 0 has long passed on the audio clock, so it starts at once.
    added.PlayAt(0);
}

void AudioSource::ApplyGains() {
    // The far ear still hears a little.
    constexpr float widestPan = 0.7f;
    float gain = volume, side = pan;
    if (AudioListener* listener = spatialBlend > 0 ? AudioListener::Current() : nullptr) {
        Vector3 offset = GetObject().Position() - listener->GetObject().Position();
        float nearest = std::max(minDistance, 1e-3f), distance = std::max(glm::length(offset), nearest);
        // With a least distance of 1, a sound 4 away has a quarter of its volume; at a blend of
        // 0.5 it has 0.625. Beyond the greatest distance it falls no further.
        gain *= Lerp(1.f, nearest / std::min(distance, std::max(maxDistance, nearest)), spatialBlend);
        side = Lerp(pan, glm::dot(offset, listener->GetObject().Right()) / distance * widestPan, spatialBlend);
    }
    // The far side gets quieter and the near one no louder: a side of 0.7 gives 0.3 on the left
    // and 1 on the right.
    float left = gain * std::min(1 - side, 1.f), right = gain * std::min(1 + side, 1.f);
    // One value that is no number would spoil the whole mix.
    if (!std::isfinite(left + right)) left = right = 0;
    voice.SetGains(left, right);
    for (Voice& shot : oneShots) shot.SetGains(left, right);
}

}
