/*
 * Plays a sound through one or two audio sources of a pooled object, and releases the object once
 * both are silent. A sequence starts its next item on the second source while the present one
 * still plays, and the channels swap roles for it. In each frame the clock moves on, the end is
 * looked for, the next item is scheduled, and the fades are stepped. Each channel has its own
 * fader, whose level is multiplied into the shared volume. The state of a playback lies in run,
 * which Clear resets on the way out of the pool and back.
 */
#include "camera/sound/AudioObject.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Mixer.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"

FIELDS(AudioObject)

static constexpr double OutOfReach = 9e9;
// How long before it is due the next item of a sequence is handed to the mixer: more than any frame takes.
static constexpr float SequenceLead = 1;

static std::vector<AudioObject*> liveAudioObjects;

const std::vector<AudioObject*>& AudioObject::Live() { return liveAudioObjects; }

// Out of the pool, and back

void AudioObject::OnEnable() {
    isLive = true;
    liveAudioObjects.push_back(this);
    AudioSource& own = GetObject().GetOrAddComponent<AudioSource>();
    own.playOnEnable = false;
    // The last sequence may have left the channels swapped. Without this the same source would
    // stand in both, and the other one would be lost.
    if (secondary.source == &own) std::swap(primary, secondary);
    primary.source = &own;
    Clear();
}

void AudioObject::DestroyAudioObject() {
    // A second call does nothing, so the object can't be returned to the pool twice.
    if (!std::exchange(isLive, false)) return;
    std::erase(liveAudioObjects, this);
    Clear();
    if (Pool* pool = Pool::Of(GetObject())) pool->Despawn(&GetObject());
    else Destroy(&GetObject());
}

void AudioObject::Clear() {
    // Pooled objects are used again, so the next sound must not inherit an overridden range.
    if (savedDistances) SetDistances(*std::exchange(savedDistances, {}));
    // Of each channel only the source survives; its fader, level, sub-item and pause go back to
    // their defaults.
    for (Channel* channel : {&primary, &secondary}) {
        if (channel->source) channel->source->SetClip(nullptr);
        *channel = {channel->source};
    }
    run = {};
    audioID = nullptr;
    category = nullptr;
    // Otherwise the subscribers of this sound would be called at the end of the next one.
    completelyPlayedDelegate.Clear();
    stopAfterFadeOut = true;
    volumeExcludingCategory = volumeFromScriptCall = 1;
    lastChosenSubItemIndex = -1;
}

// Sources

AudioSource& AudioObject::PrimaryAudioSource() const { return *primary.source; }
AudioSource* AudioObject::SecondaryAudioSource() const { return secondary.source; }
bool AudioObject::IsPrimaryPlaying() const { return primary.source && primary.source->IsPlaying(); }
bool AudioObject::IsSecondaryPlaying() const { return secondary.source && secondary.source->IsPlaying(); }

// Swaps the channels with everything they carry, so code that works on the primary one can serve
// either. The second source is made when first needed, with the blend and distances of the first.
void AudioObject::SwitchAudioSources() {
    if (!secondary.source) {
        secondary.source = &GetObject().AddComponent<AudioSource>();
        secondary.source->spatialBlend = primary.source->spatialBlend;
        SetDistances({primary.source->minDistance, primary.source->maxDistance});
    }
    std::swap(primary, secondary);
}

void AudioObject::OverrideDistances(Vector2 range) {
    // Only the first override saves the range. A second one would otherwise save the overridden
    // values as the ones to restore.
    if (!savedDistances) savedDistances = Vector2(primary.source->minDistance, primary.source->maxDistance);
    SetDistances(range);
    ApplyVolumes();
}

void AudioObject::SetDistances(Vector2 range) {
    for (AudioSource* source : {primary.source.Get(), secondary.source.Get()}) {
        if (!source) continue;
        source->minDistance = range.x;
        source->maxDistance = range.y;
    }
}

Sound* AudioObject::AudioID() const { return audioID; }
Sound* AudioObject::AudioItem() const { return primary.subItem ? primary.subItem->Item.Get() : nullptr; }

bool AudioObject::DoesBelongToCategory(std::string_view categoryName) const {
    return category && category->Name == categoryName;
}

float AudioObject::Pitch() const { return primary.source->Pitch(); }
void AudioObject::SetPitch(float value) { primary.source->SetPitch(value); }
float AudioObject::Pan() const { return primary.source->Pan(); }
void AudioObject::SetPan(float value) { primary.source->SetPan(value); }

// Times

static float StartPositionOf(const AudioSubItem* subItem) { return subItem ? subItem->ClipStartTime : 0; }

// In the clip's own time: a stop time of 3 in a clip of 5 seconds gives 3, while 0 or a time past
// the end gives 5.
double AudioObject::EndPosition() const {
    AudioClip* clip = primary.source->Clip();
    double length = clip ? clip->Length() : 0;
    bool stopsEarly = primary.subItem && primary.subItem->ClipStopTime > 0;
    return stopsEarly ? std::min<double>(primary.subItem->ClipStopTime, length) : length;
}

// Lengths and times count from the sub-item's start. With a start of 2 and a stop of 5 the length
// is 3, and the source position 2 reads as 0.
float AudioObject::ClipLength() const { return float(EndPosition() - StartPositionOf(primary.subItem)); }
float AudioObject::AudioTime() const { return float(primary.source->Position() - StartPositionOf(primary.subItem)); }
void AudioObject::SetAudioTime(float value) { primary.source->SetPosition(value + StartPositionOf(primary.subItem)); }
double AudioObject::EndsAtDspTime() const { return primary.source->TimeOfPosition(EndPosition()); }

void AudioObject::SetScheduledPlayingAtDspTime(double value) {
    run.playScheduledTimeDsp = value;
    primary.source->SetScheduledStart(value);
}

// Volumes

float AudioObject::CategoryFactor() const { return category ? category->VolumeTotal() : 1; }

void AudioObject::SetVolume(float value) {
    float factor = CategoryFactor();
    // The category's share is divided out before storing: 0.4 under a category of 0.5 is stored as
    // 0.8. A silent category would mean dividing by zero, so the value is then stored as it is.
    volumeExcludingCategory = factor > 0 ? value / factor : value;
    ApplyVolumes();
}

// The part of the volume that is left without the script call's factor: 0.4 stored with a factor
// of 0.5 reads as 0.8. SetVolumeItem is the reverse.
float AudioObject::VolumeItem() const {
    return volumeFromScriptCall > 0 ? volumeExcludingCategory / volumeFromScriptCall : volumeExcludingCategory;
}

void AudioObject::SetVolumeItem(float value) {
    volumeExcludingCategory = volumeFromScriptCall * value;
    ApplyVolumes();
}

float AudioObject::VolumeTotalWithoutFade() const { return Sound::SoundMuted() ? 0 : Volume() * Sound::MasterVolume(); }

void AudioObject::ApplyVolumes() {
    ApplyVolume(primary);
    ApplyVolume(secondary);
}

void AudioObject::ApplyVolume(const Channel& channel) {
    // The fade goes in before the transform, which is why FadeOf has to undo the transform for its
    // equal-power curve.
    if (channel.source) channel.source->SetVolume(TransformVolume(VolumeTotalWithoutFade() * channel.fade));
}

// Starting

void AudioObject::Play(float delay) { StartSource(Mixer::Now() + delay, false); }
void AudioObject::PlayScheduled(double dspTime) { StartSource(dspTime, true); }

void AudioObject::StartSource(double dspTime, bool scheduled) {
    // Also without a clip: the next frame then finds it silent, and releases it.
    run.isInactive = false;
    if (!primary.source->Clip()) return Log::Error("audio.clip == null in " + GetObject().Name());
    // A value above 0 means that a scheduled start is still awaited; a plain Play, even with a
    // delay, leaves -1.
    run.playScheduledTimeDsp = scheduled ? dspTime : -1;
    run.playStartTimeSystem = dspTime;
    // Turns mixer time into the object's own clock: with the mixer at 100 and the clock at 10, a
    // start at 102 falls on 12.
    run.playStartTimeLocal = run.time + (dspTime - Mixer::Now());
    run.playTime = run.time;
    run.paused = primary.paused = secondary.paused = false;
    // The other channel keeps its fader, since in a sequence the previous item may still be fading
    // out there.
    ResetFader(primary);
    primary.source->PlayScheduled(dspTime);
}

void AudioObject::PlayNow(std::string_view audioID, float delay, float volume, float startTime) {
    Sound* sound = Sound::GetAudioItem(audioID);
    if (!sound) return Log::Warning(Format("Audio item with name '{0}' does not exist", audioID));
    sound->Play(SoundRequest{volume, GetObject().Position(), GetObject().Parent(), delay, startTime, this});
}

Spawned<AudioObject> AudioObject::PlayAfter(std::string_view audioID, double deltaDspTime, float volume,
                                            float startTime) {
    return Sound::PlayAfter(audioID, *this, deltaDspTime, volume, startTime);
}

void AudioObject::OnFrame() {
    if (run.isInactive) return;
    // Both faders share this clock, and it stands still during a pause, so a fade doesn't run on
    // unheard.
    if (!IsPaused(false)) primary.fader.time = secondary.fader.time = run.time += Clock::Delta();
    // Once the start has passed it is forgotten, or ContinueSequence would go on waiting for it.
    if (run.playScheduledTimeDsp > 0 && run.time > run.playStartTimeLocal) run.playScheduledTimeDsp = -1;
    // Silence during a pause isn't the end of the sound, so the check below must not be reached.
    if (IsPaused(false) || run.applicationPaused) return StepFades();

    // StopNow leads here too: it only silences the sources, and the release follows in a frame.
    // Subscribers hear only of a sound that wasn't asked to stop.
    if (!IsPrimaryPlaying() && !IsSecondaryPlaying()) {
        // A subscriber that fails must not keep the object, or it would be called in every frame.
        if (!run.stopRequested) Guarded(this, [&] { completelyPlayedDelegate(*this); });
        // Asked again because a subscriber may have started a new sound on this very object, which
        // then stays.
        if (!IsPrimaryPlaying()) return DestroyAudioObject();
    } else {
        ContinueSequence();
        // A looping source has no end before which to fade.
        if (!primary.source->Loops()) {
            FadeOutAtEnd();
            if (IsSecondaryPlaying()) {
                // FadeOutAtEnd looks only at the primary channel, so the outgoing item takes that
                // place for a moment. The second swap must follow, or the roles would stay
                // reversed.
                SwitchAudioSources();
                FadeOutAtEnd();
                SwitchAudioSources();
            }
        }
    }
    StepFades();
}

// Fades

// A fade that is asked for before the next frame begins now, not at the time 0.
void AudioObject::ResetFader(Channel& channel) {
    channel.fader.Set0();
    channel.fader.time = run.time;
}

void AudioObject::FadeIn(float fadeInTime) {
    // If the start still lies ahead, the fade waits for it; begun now, it would be partly over
    // before anything is heard.
    if (run.playStartTimeLocal > run.time) primary.fader.FadeIn(fadeInTime, run.playStartTimeLocal);
    else primary.fader.FadeIn(fadeInTime, !StopsAfterFade());
    // Applies the levels at once, so the sound isn't heard at the old one until the next frame.
    bool finished;
    SetFade(primary, FadeOf(primary, finished));
    SetFade(secondary, FadeOf(secondary, finished));
}

// A negative length stands for the sub-item's own fade-out, or 0 without one. With neither length
// nor wait the sound stops at once, or, if it is to outlive its fade, falls silent as soon as the
// clock moves.
void AudioObject::FadeOut(float fadeOutLength, float startToFadeTime) {
    if (fadeOutLength < 0) fadeOutLength = primary.subItem ? primary.subItem->FadeOut : 0;
    if (fadeOutLength > 0 || startToFadeTime > 0) primary.fader.FadeOut(fadeOutLength, startToFadeTime);
    else if (fadeOutLength == 0 && StopsAfterFade()) StopNow();
    else if (fadeOutLength == 0) primary.fader.FadeOut(0, 0);
}

void AudioObject::FadeOutAtEnd() {
    if (!primary.subItem) return Log::Warning("subItem == null", this);
    float length = primary.subItem->FadeOut;
    // With a fade-out of 2 seconds it begins in the first frame that has less than 2 seconds left.
    // One that is set already is left alone.
    if (!IsFadingOutOrScheduled() && length > 0 && TimeUntilEnd() < length) FadeOut(length);
}

void AudioObject::StepFades() {
    bool finished;
    float fade = FadeOf(primary, finished);
    // In a sequence a finished fade ends just one item, and others may follow, so there only a
    // requested stop ends the whole.
    if (finished && (run.stopRequested || (!IsLoopSequenceMode() && StopsAfterFade()))) return StopNow();
    SetFade(primary, fade);
    if (!secondary.source || (finished && !IsLoopSequenceMode())) return;

    fade = FadeOf(secondary, finished);
    // Stops this source alone; the primary one plays on.
    if (finished) secondary.source->Stop();
    else SetFade(secondary, fade);
}

float AudioObject::FadeOf(const Channel& channel, bool& finishedFadeOut) const {
    float fade = channel.fader.Get(finishedFadeOut);
    if (!category || !category->EqualPowerCrossfade) return fade;
    // Halfway through, the sine gives about 0.71 instead of 0.5, so two crossing sounds keep their
    // joint power: 0.71 squared twice is about 1. The inverse is needed because ApplyVolume
    // transforms the product again.
    return InverseTransformVolume(std::sin(fade * std::numbers::pi_v<float> / 2));
}

void AudioObject::SetFade(Channel& channel, float fade) {
    if (std::exchange(channel.fade, fade) != fade) ApplyVolume(channel);
}

// Stopping

void AudioObject::Stop(float fadeOutLength, float startToFadeTime) {
    // The clock stands still in a pause, so a fade-out would never end; the stop is immediate
    // instead.
    if (IsPaused(false)) {
        run.stopRequested = true;
        return StopNow();
    }
    // Until the wait is over no stop counts as requested, so a sequence may still go on to its
    // next item.
    if (startToFadeTime > 0) return void(StartRoutine(StopLater(fadeOutLength, startToFadeTime)));

    run.stopRequested = true;
    // A pause that is still fading would hold the object for ever.
    run.paused = run.pauseWithFadeOutRequested = false;
    if (fadeOutLength < 0) fadeOutLength = primary.subItem ? primary.subItem->FadeOut : 0;
    if (fadeOutLength <= 0) return StopNow();
    primary.fader.FadeOut(fadeOutLength, 0);
    // In an overlap both items are heard, and both have to fade.
    if (IsSecondaryPlaying()) secondary.fader.FadeOut(fadeOutLength, 0);
}

Routine AudioObject::StopLater(float fadeOutLength, float seconds) {
    co_await Seconds(seconds);
    // The sound may have ended by itself during the wait.
    if (!run.isInactive) Stop(fadeOutLength);
}

// Silences both sources without releasing the object; OnFrame does that when it finds neither
// playing.
void AudioObject::StopNow() {
    for (Channel* channel : {&primary, &secondary}) {
        ResetFader(*channel);
        if (channel->source) channel->source->Stop();
        channel->paused = false;
    }
    // Left set, this would make OnFrame turn back before its check for the end, and the object
    // would stay.
    run.paused = false;
}

// Pausing

void AudioObject::Pause(float fadeOutTime) {
    // A pause that is under way isn't changed by a second call, whatever its fade time.
    if (std::exchange(run.paused, true)) return;
    if (fadeOutTime <= 0) return PauseNow();
    run.pauseWithFadeOutRequested = true;
    FadeOut(fadeOutTime);
    StartRoutine(pausing, PauseLater(fadeOutTime));
}

Routine AudioObject::PauseLater(float seconds) {
    co_await Seconds(seconds);
    // Unpause and Stop clear the flag, so a wait that outlasts them does nothing.
    if (run.pauseWithFadeOutRequested) PauseNow();
}

void AudioObject::PauseNow() {
    // A start that is still to come is put out of reach, and the wait that was left is remembered.
    // Due at 105 and paused at 100, it leaves 5; resumed at 200, the sound starts at 205.
    if (double left = run.playScheduledTimeDsp - Mixer::Now(); left > 0) {
        run.dspTimeRemainingAtPause = left;
        SetScheduledPlayingAtDspTime(OutOfReach);
    }
    for (Channel* channel : {&primary, &secondary}) {
        // Remembers which sources were playing, so that Unpause resumes just those.
        channel->paused = channel->source && channel->source->IsPlaying();
        if (channel->paused) channel->source->Pause();
    }
    // The fade-out has done its work. If it stayed, StepFades could take it for finished and stop
    // the paused sound.
    if (std::exchange(run.pauseWithFadeOutRequested, false)) ResetFader(primary);
}

void AudioObject::Unpause(float fadeInTime) {
    if (!std::exchange(run.paused, false)) return;
    if (std::exchange(secondary.paused, false)) secondary.source->Resume();
    if (std::exchange(primary.paused, false)) {
        primary.source->Resume();
        if (double left = std::exchange(run.dspTimeRemainingAtPause, -1); left > 0)
            SetScheduledPlayingAtDspTime(run.playStartTimeSystem = Mixer::Now() + left);
    }
    if (fadeInTime > 0) FadeIn(fadeInTime);
    run.pauseWithFadeOutRequested = false;
}

// Sequences

static bool LoopsAnItem(const Sound& sound) {
    using enum Sound::LoopMode;
    return sound.Loop == PlaySequenceAndLoopLast || sound.Loop == IntroLoopOutroSequence;
}

static bool IsPlainSequence(const Sound& sound) {
    return sound.Loop == Sound::LoopMode::LoopSequence || sound.Loop == Sound::LoopMode(3);
}

// Where one item loops, this is false for as long as it does: the sequence rests there until
// FinishSequence ends the loop.
bool AudioObject::IsLoopSequenceMode() const {
    return audioID && (IsPlainSequence(*audioID) || (LoopsAnItem(*audioID) && !primary.source->Loops()));
}

void AudioObject::FinishSequence() {
    if (run.finishSequence || !audioID) return;
    // The present round still plays to its end, and the primary source has an end again before
    // which an outro can be scheduled.
    if (LoopsAnItem(*audioID)) primary.source->SetLoop(false);
    else if (!IsPlainSequence(*audioID)) return;
    run.finishSequence = true;
    // By the next frame the loop's last round may be over, and the object released without its outro.
    if (IsPrimaryPlaying()) ContinueSequence();
}

void AudioObject::ContinueSequence() {
    if (run.stopRequested || run.sequenceBroken || !IsLoopSequenceMode()) return;
    // Plans one item ahead at most: while the secondary source plays there is no free one, and an
    // item that hasn't begun needs no successor yet.
    if (IsSecondaryPlaying() || run.playScheduledTimeDsp > 0) return;
    // An overlap of 0.5 schedules the next item within the last 1.5 seconds. A negative overlap,
    // which is a gap, counts as 0 here.
    if (TimeUntilEnd() < std::max(audioID->LoopSequenceOverlap, 0.f) + SequenceLead) ScheduleNextItem();
}

void AudioObject::ScheduleNextItem() {
    using enum Sound::LoopMode;
    Sound& sound = *audioID;
    const int count = sound.LoopSequenceCount > 0 ? sound.LoopSequenceCount : int(sound.SubItems.size());
    // After the finish only an outro may follow, and only from the item before it: with 3 items,
    // when the count stands at 1.
    if (run.finishSequence && (sound.Loop != IntroLoopOutroSequence || run.loopSequenceCount != count - 2)) return;
    // A set number of items ends the sequence: with 4, nothing follows once the count has reached
    // 3. Without one it goes on past the last sub-item.
    if (sound.LoopSequenceCount > 0 && count <= run.loopSequenceCount + 1) return;

    // Must be read before the switch, while the primary source is still the present item. If that
    // ends at 100, an overlap of 0.5 gives 99.5, and one of -0.5 gives 100.5.
    double start = EndsAtDspTime() - sound.LoopSequenceOverlap;
    if (sound.LoopSequenceRandomDelay > 0) start += Random::Range(0.f, sound.LoopSequenceRandomDelay);
    // Makes the free source the primary one, on which the call to Play below starts the next item.
    SwitchAudioSources();
    // An overlap longer than the game has run would give a time that means "not scheduled".
    start = std::max(start, Mixer::Now());
    const bool wasPausing = run.paused;
    if (!sound.Play(SoundRequest{.volume = volumeFromScriptCall, .useExistingAudioObj = this, .dspTime = start})) {
        // The present item plays out as the primary one, where a stop still finds it.
        SwitchAudioSources();
        run.sequenceBroken = true;
        return;
    }
    run.paused = wasPausing;  // a start ends a pause, but this one isn't the caller's
    // With 3 items, PlaySequenceAndLoopLast loops the third, where 3 - 1 - 2 = 0 are left.
    // IntroLoopOutroSequence loops the second, where 1 is left: the outro, kept back until
    // FinishSequence.
    const int itemsLeft = count - 1 - ++run.loopSequenceCount;
    if ((sound.Loop == PlaySequenceAndLoopLast && itemsLeft <= 0) ||
        (sound.Loop == IntroLoopOutroSequence && !run.finishSequence && itemsLeft <= 1))
        primary.source->SetLoop(true);
}
