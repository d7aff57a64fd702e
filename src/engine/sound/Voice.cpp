/*
 * Plays one clip into the mixer's buffers, resampled to the mixer's rate and with its own gains
 * for left and right. The main thread changes its state under the mixer's lock; Mix, called with
 * that lock held, moves the position on and ends or loops it. Two scales meet here: the position
 * counts the clip's samples, as a fraction too, while the start counts those of the audio clock.
 * Step converts between them.
 */
#include "engine/sound/Voice.h"

#include "engine/sound/Mixer.h"
#include "engine/system/Math.h"

namespace Engine {

// The limit keeps the product within 64 bits, and a negative time becomes 0, which has passed.
static int64_t SampleAt(double time) { return RoundTo<int64_t>(Clamp(time, 0, 1e12) * Mixer::Rate); }

void Voice::SetSamples(std::shared_ptr<const AudioClip::Samples> value) {
    // Out of the mixer's list, so the old samples are freed on this thread and after their last use.
    Stop();
    samples = std::move(value);
}

void Voice::SetGains(float left, float right) {
    Mixer::Lock lock;
    gains = {left, right};
}

void Voice::SetPitch(float value) {
    constexpr float lowest = 1.f / 64, highest = 64;
    Mixer::Lock lock;
    // Whatever isn't above the least pitch, also what is no number, becomes the least. The step
    // therefore stays above 0, and TimeOfPosition can divide by it.
    pitch = value > lowest ? std::min(value, highest) : lowest;
}

void Voice::SetLoop(bool value) {
    Mixer::Lock lock;
    loop = value;
}

void Voice::SetEndPosition(double seconds) {
    Mixer::Lock lock;
    endSeconds = seconds;
}

double Voice::Position() const {
    Mixer::Lock lock;
    return samples ? position / samples->frequency : 0;
}

void Voice::SetPosition(double seconds) {
    Mixer::Lock lock;
    if (samples) position = seconds > 0 ? std::min(std::round(seconds * samples->frequency), 1e12) : 0;
}

void Voice::PlayAt(double time) {
    // A voice that plays therefore has samples, and Mix, End and Step use them without asking.
    if (!samples) return;
    Mixer::Lock lock;
    Mixer::Enter(*this);
    state = State::Playing;
    start = SampleAt(time);
    begun = false;
}

void Voice::MoveStart(double time) {
    Mixer::Lock lock;
    if (!begun) start = SampleAt(time);
}

void Voice::Pause() {
    Mixer::Lock lock;
    if (state != State::Playing) return;
    state = State::Paused;
    pausedAt = Mixer::Rendered();
}

void Voice::Resume() {
    Mixer::Lock lock;
    if (state != State::Paused) return;
    state = State::Playing;
    // Shifts the start by the length of the pause. With a start at 1000, paused at 400 and resumed
    // at 900, it becomes 1500: 600 samples are still to wait. A start that had passed stays in the
    // past.
    start += Mixer::Rendered() - pausedAt;
}

void Voice::Stop() {
    Mixer::Lock lock;
    Mixer::Leave(*this);
    state = State::Stopped;
    position = 0;
}

bool Voice::IsPlaying() const {
    Mixer::Lock lock;
    return state == State::Playing;
}

// In one go: the clock and the position, asked one after the other, could lie a buffer apart.
double Voice::TimeOfPosition(double seconds) const {
    Mixer::Lock lock;
    auto sample = double(Mixer::Rendered());
    if (state == State::Playing) {
        double left = std::round(seconds * samples->frequency) - position;
        // Counts from the pending start, or from now. A clip of 22050 samples a second at pitch 1
        // has a step of 0.5, so 22050 samples left take 44100 of the clock, one second.
        sample = std::max(sample, double(start)) + std::ceil(std::max(left, 0.0) / Step());
    }
    return sample / Mixer::Rate;
}

double Voice::End() const {
    auto length = double(samples->values.size());
    // A looping voice ignores the set end, so its end is the clip's length and above 0, as fmod
    // needs.
    return loop || !(endSeconds > 0) ? length : std::min(length, std::round(endSeconds * samples->frequency));
}

double Voice::Step() const { return double(pitch) * samples->frequency / Mixer::Rate; }

void Voice::Mix(float* stereo, int64_t first, int64_t count) {
    // A start inside this buffer is met to the sample: with first at 1000 and a start at 1500, the
    // voice stays silent for 500 samples.
    int64_t wait = std::max<int64_t>(start - first, 0);
    if (state != State::Playing || wait >= count) return;
    // The first sound takes its gains at once, without gliding from those of an earlier play.
    // Without a buffer there is nothing to glide.
    if (!std::exchange(begun, true) || !stereo) heardGains = gains;

    if (stereo) AddTo(stereo + wait * 2, count - wait);
    else position += Step() * double(count - wait);

    if (position < End()) return;
    // A long step without a buffer can pass the end several times, which a single subtraction
    // wouldn't cover.
    position = loop ? std::fmod(position, End()) : 0;
    if (!loop) state = State::Stopped;
}

void Voice::AddTo(float* stereo, int64_t count) {
    // Each sample closes about 1/132 of the gap, so after 3 milliseconds some 63 percent is done.
    // The last tiny rest is taken in one go.
    constexpr float glide = 1 / (0.003f * Mixer::Rate), nearEnough = 1e-6f;
    const int16_t* values = samples->values.data();
    const size_t length = samples->values.size();
    const double end = End(), step = Step();
    for (; count > 0; --count, position += step) {
        if (position >= end) {
            if (!loop) return;
            position = std::fmod(position, end);
        }
        auto index = size_t(position);
        // Blends neighbours: position 10.25 is three quarters of sample 10 and one of sample 11.
        // After the last sample comes the first when looping, else silence.
        float here = values[index], next = index + 1 < length ? values[index + 1] : loop ? values[0] : 0;
        float value = (here + (next - here) * float(position - double(index))) / 32768;
        for (size_t side = 0; side < 2; ++side) {
            float gap = gains[side] - heardGains[side];
            heardGains[side] += std::abs(gap) < nearEnough ? gap : gap * glide;
            *stereo++ += value * heardGains[side];
        }
    }
}

}
