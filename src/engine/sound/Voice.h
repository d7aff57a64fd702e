#pragma once

#include "engine/sound/AudioClip.h"

namespace Engine {

// One clip on its way through the mixer. Its functions are for the main thread; times are the audio clock's, and
// positions are seconds of the clip.
class Voice {
public:
    Voice() = default;
    Voice(const Voice&) = delete;
    ~Voice() { Stop(); }

    // Stops it.
    void SetSamples(std::shared_ptr<const AudioClip::Samples> value);
    // While it sounds, a change takes a few milliseconds, so that it doesn't click.
    void SetGains(float left, float right);
    void SetPitch(float value);
    void SetLoop(bool value);
    // Where it ends unless it loops; 0 or less is the clip's end.
    void SetEndPosition(double seconds);
    double Position() const;
    void SetPosition(double seconds);

    // From its position on, at the sample nearest to that time; at once when that has passed.
    void PlayAt(double time);
    // Only while the start is pending.
    void MoveStart(double time);
    // A pending start waits too.
    void Pause();
    void Resume();
    // Back to the clip's beginning, as after its end.
    void Stop();
    // Also while the start is pending; not while paused.
    bool IsPlaying() const;
    // When it will reach that position; now for one that has passed it, or doesn't play.
    double TimeOfPosition(double seconds) const;

private:
    friend class Mixer;
    enum class State : uint8_t { Stopped, Playing, Paused };

    // These run under the mixer's lock. Without a buffer the voice only moves on.
    void Mix(float* stereo, int64_t first, int64_t count);
    void AddTo(float* stereo, int64_t count);
    double End() const;
    double Step() const;

    std::shared_ptr<const AudioClip::Samples> samples;
    State state = State::Stopped;
    bool loop = false, begun = false;
    float pitch = 1;
    std::array<float, 2> gains{1, 1}, heardGains{};
    double position = 0;  // in samples of the clip
    double endSeconds = 0;
    int64_t start = 0, pausedAt = 0;  // in samples of the audio clock
};

}
