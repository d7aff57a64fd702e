#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/Voice.h"

namespace Engine {

// Plays a clip at its object's place. Times are the audio clock's (Mixer::Now), positions are seconds of the clip.
// Hidden or switched off, it stops and starts nothing.
class AudioSource : public Component {
    OBJECT(AudioSource, Component)
public:
    bool playOnEnable = false;
    // From 0, flat, to 1, all by its place: at full volume up to the least distance, then falling with the distance
    // up to the greatest.
    float spatialBlend = 0;
    float minDistance = 1, maxDistance = 500;

    AudioClip* Clip() const { return clip; }
    // Stops what it is playing.
    void SetClip(AudioClip* value);
    float Volume() const { return volume; }
    void SetVolume(float value);
    // A factor of the speed.
    float Pitch() const { return pitch; }
    void SetPitch(float value);
    // From -1, left, to 1.
    float Pan() const { return pan; }
    void SetPan(float value);
    bool Loops() const { return loop; }
    void SetLoop(bool value);

    double Position() const { return voice.Position(); }
    void SetPosition(double seconds) { voice.SetPosition(seconds); }
    // Where it ends unless it loops; 0 or less is the clip's end.
    void SetEndPosition(double seconds) { voice.SetEndPosition(seconds); }
    // When it will reach that position; now when it doesn't play.
    double TimeOfPosition(double seconds) const { return voice.TimeOfPosition(seconds); }

    // Both go on from its position, which a stop and the clip's end set to 0.
    void Play(double delay = 0);
    void PlayScheduled(double time);
    // Only while the start is pending.
    void SetScheduledStart(double time) { voice.MoveStart(time); }
    void Pause() { voice.Pause(); }
    void Resume() { voice.Resume(); }
    void Stop();
    // Of its own clip: from the call on, also while the start is pending, and not while paused.
    bool IsPlaying() const { return voice.IsPlaying(); }
    // Once, beside its own clip.
    void PlayOneShot(AudioClip& shot);

    void OnWake() override;
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override { Stop(); }

private:
    void ApplyGains();

    Ref<AudioClip> clip;
    float volume = 1, pitch = 1, pan = 0;
    bool loop = false;

    Voice voice;
    std::list<Voice> oneShots;
};

}
