/*
 * Mixes the voices into stereo samples and counts them, which is the audio clock. Render does
 * both, called either by SDL's audio thread when speakers are open or by Advance, from the frames,
 * when they aren't. The two threads meet at one mutex, which guards the list of voices, the clock
 * and the voices' own state. Speakers opens the card, and tries again after a loss; Recording
 * catches what Advance mixes.
 */
#include "engine/sound/Mixer.h"

#include "engine/sound/Voice.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Math.h"

#include <SDL.h>

namespace Engine {

namespace {

struct MixerState {
    std::mutex mutex;
    std::vector<Voice*> voices;
    // One second in, so that a start at time 0 has already passed.
    int64_t rendered = Mixer::Rate;
    bool inBackground = false;
    float limiterGain = 1;

    // The main thread's own.
    bool hasSpeakers = false;
    Mixer::Recording* recording = nullptr;
    double samplesOwed = 0;
};

// Never freed: a voice in static storage may be the last to go.
MixerState& TheMixer() {
    static auto* state = new MixerState;
    return *state;
}

// Turns the whole mix down at once where it would clip, and slowly up again: loud waves keep their shape.
void Limit(float* stereo, int64_t count, float& gain) {
    constexpr float ceiling = 0.95f, recovery = 1.f / Mixer::Rate;
    for (; count > 0; --count, stereo += 2) {
        float peak = std::max(std::abs(stereo[0]), std::abs(stereo[1]));
        // The gain grows by a share of itself: from 0.5 it takes about 0.7 seconds back to 1. From
        // 0 it could never grow, hence the least value in the next line.
        gain = std::min(gain + gain * recovery, 1.f);
        // A peak of 1.9 sets the gain to 0.5, and comes out at 0.95.
        if (peak * gain > ceiling) gain = std::max(ceiling / peak, 1e-3f);
        stereo[0] *= gain;
        stereo[1] *= gain;
    }
}

}

Mixer::Lock::Lock() : lock_guard(TheMixer().mutex) {}

void Mixer::Enter(Voice& voice) {
    // A voice that is started again must not stand in the list twice, or it would be mixed twice.
    Leave(voice);
    TheMixer().voices.push_back(&voice);
}

void Mixer::Leave(Voice& voice) { std::erase(TheMixer().voices, &voice); }
int64_t Mixer::Rendered() { return TheMixer().rendered; }

double Mixer::Now() {
    Lock lock;
    // The mutex isn't recursive: code that already holds the lock has to ask Rendered instead of
    // this.
    return double(Rendered()) / Rate;
}

void Mixer::SetInBackground(bool value) {
    Lock lock;
    TheMixer().inBackground = value;
}

void Mixer::Render(float* stereo, int64_t count) {
    MixerState& mixer = TheMixer();
    // Voices add to what is in the buffer, and in the background it must go out silent.
    if (stereo) std::fill_n(stereo, count * 2, 0.f);
    Lock lock;
    if (mixer.inBackground) return;
    for (Voice* voice : mixer.voices) voice->Mix(stereo, mixer.rendered, count);
    // Moves on after the loop, as all voices have to mix from the same moment.
    mixer.rendered += count;
    if (stereo) Limit(stereo, count, mixer.limiterGain);
}

void Mixer::Advance(double seconds) {
    MixerState& mixer = TheMixer();
    if (mixer.hasSpeakers) return;
    mixer.samplesOwed += seconds * Rate;
    auto count = RoundTo<int64_t>(mixer.samplesOwed);
    if (count <= 0) return;
    // Carries the fraction over, so the clock doesn't drift from the frames: 1/64 of a second is
    // 689.0625 samples, of which 689 are made and 0.0625 stays owed. After rounding up, the rest
    // is negative.
    mixer.samplesOwed -= double(count);
    if (!mixer.recording) return Render(nullptr, count);
    std::vector<float>& stereo = mixer.recording->stereo;
    stereo.resize(stereo.size() + size_t(count) * 2);
    // The address is taken after the resize, which may move the samples.
    Render(std::to_address(stereo.end() - count * 2), count);
}

void Mixer::Speakers::Open() {
    openedAt = Clock::RealNow();
    SDL_AudioSpec wanted{.freq = Rate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024};
    wanted.callback = [](void*, Uint8* buffer, int bytes) {
        Render(reinterpret_cast<float*>(buffer), bytes / int(2 * sizeof(float)));
    };
    // No changes to the wanted format are allowed, so SDL converts for the card and Render can
    // count on floats, two channels and Rate.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
    if (!device) {
        // Infinity stays infinite. After a card has once worked, failures wait 6 seconds, then 12,
        // and so on.
        pause *= 2;
        Log::Info(Format("Playing without sound: {0}", SDL_GetError()));
        return;
    }
    TheMixer().hasSpeakers = true;
    pause = shortestPause;
    SDL_PauseAudioDevice(device, false);
}

void Mixer::Speakers::Close() {
    // SDL waits here for a running callback, which may want the mixer's lock: it must not be held
    // by the caller.
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    TheMixer().hasSpeakers = false;
}

void Mixer::Speakers::Follow() {
    const double passed = Clock::RealNow() - openedAt;
    if (passed < shortestPause) return;
    const int found = SDL_GetNumAudioDevices(false);
    // The list doesn't tell of a sound server's return, so after a while it is tried all the same.
    const bool isLost = device && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED,
               mayBeBack = !device && (found > cards || passed >= pause);
    // Kept before the return, so that a card counts as new just once.
    cards = found;
    if (!isLost && !mayBeBack) return;
    Close();
    Open();
}

Mixer::Recording::Recording() { TheMixer().recording = this; }
Mixer::Recording::~Recording() { TheMixer().recording = nullptr; }

}
