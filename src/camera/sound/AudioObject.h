#pragma once

#include "camera/sound/AudioFader.h"
#include "engine/scene/Spawned.h"

namespace Engine {
class AudioListener;
class AudioSource;
}
struct AudioSubItem;
class Sound;
class SoundCategorySettings;

// One play of a sound. It goes back to its pool when it has fallen silent, or its parent is hidden or destroyed, and
// then plays something else: keep it as a Spawned. A sequence takes turns on two sources, the newer one the primary.
class AudioObject : public Component {
    OBJECT(AudioObject, Component)
public:
    static constexpr float VOLUME_TRANSFORM_POWER = 1.6f;
    static float TransformVolume(float volume) { return std::pow(std::max(volume, 0.f), VOLUME_TRANSFORM_POWER); }
    static float InverseTransformVolume(float volume) { return std::pow(volume, 1 / VOLUME_TRANSFORM_POWER); }
    static float TransformPitch(float semitones) { return std::exp2(semitones / 12); }
    static float InverseTransformPitch(float pitch) { return 12 * std::log2(pitch); }

    // Those that are out of their pool, the oldest first.
    static const std::vector<AudioObject*>& Live();

    // When it has played to its end without having been stopped. A new play on it from here keeps it alive.
    using AudioEventDelegate = Event<AudioObject&>;
    AudioEventDelegate completelyPlayedDelegate;
    bool stopAfterFadeOut = true;

    // The sound that was asked for; and the one that owns the clip, which that may have named.
    Sound* AudioID() const;
    Sound* AudioItem() const;
    const AudioSubItem* SubItem() const { return primary.subItem; }
    const SoundCategorySettings* Category() const { return category; }
    bool DoesBelongToCategory(std::string_view categoryName) const;

    // With its category's share.
    float Volume() const { return CategoryFactor() * volumeExcludingCategory; }
    void SetVolume(float value);
    // Without the category's share, and without the volume that was asked for.
    float VolumeItem() const;
    void SetVolumeItem(float value);
    float VolumeTotalWithoutFade() const;
    float VolumeTotal() const { return VolumeTotalWithoutFade() * primary.fade; }
    void ApplyVolumes();
    // A factor of the speed.
    float Pitch() const;
    void SetPitch(float value);
    float Pan() const;
    void SetPan(float value);

    // Seconds of the part of the clip that the sub-item plays.
    float ClipLength() const;
    float AudioTime() const;
    void SetAudioTime(float value);
    float TimeUntilEnd() const { return ClipLength() - AudioTime(); }
    // On its own clock, which stands still in a pause.
    double AudioObjectTime() const { return run.time; }
    double PlayCalledAtTime() const { return run.playTime; }
    // On the audio clock. The scheduled start is -1 unless one is pending; the end is now for one that doesn't play.
    double StartedPlayingAtTime() const { return run.playStartTimeSystem; }
    double ScheduledPlayingAtDspTime() const { return run.playScheduledTimeDsp; }
    void SetScheduledPlayingAtDspTime(double value);
    double EndsAtDspTime() const;

    void Play(float delay = 0);
    void PlayScheduled(double dspTime);
    // Another sound on this object, and another one after it.
    void PlayNow(std::string_view audioID, float delay = 0, float volume = 1, float startTime = 0);
    Spawned<AudioObject> PlayAfter(std::string_view audioID, double deltaDspTime = 0, float volume = 1,
                                   float startTime = 0);
    // A negative length is the sub-item's own fade; the second time is a wait before it.
    void Stop(float fadeOutLength = -1, float startToFadeTime = 0);
    void FadeOut(float fadeOutLength, float startToFadeTime = 0);
    void FadeIn(float fadeInTime);
    // Lets a sequence end after its present item, and an outro follow its loop.
    void FinishSequence();
    void Pause(float fadeOutTime = 0);
    // Without a fade of its own it doesn't stop that of a pause, at whose end the sound then stops.
    void Unpause(float fadeInTime = 0);
    void SetApplicationPaused(bool isPaused) { run.applicationPaused = isPaused; }
    void DestroyAudioObject();

    // Also while its start is pending.
    bool IsPlaying() const { return IsPrimaryPlaying(); }
    bool IsPrimaryPlaying() const;
    bool IsSecondaryPlaying() const;
    bool IsPaused(bool returnTrueIfStillFadingOut = true) const {
        return run.paused && (returnTrueIfStillFadingOut || !run.pauseWithFadeOutRequested);
    }
    bool IsFadingIn() const { return primary.fader.IsFadingIn(); }
    bool IsFadingOut() const { return primary.fader.IsFadingOut(); }
    bool IsFadingOutOrScheduled() const { return primary.fader.IsFadingOutOrScheduled(); }
    bool IsFadeOutComplete() const { return primary.fader.IsFadeOutComplete(); }

    AudioSource& PrimaryAudioSource() const;
    AudioSource* SecondaryAudioSource() const;
    void SwitchAudioSources();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { DestroyAudioObject(); }
    void OnApplicationPause(bool paused) override { SetApplicationPaused(paused); }

private:
    friend class Sound;

    // A source, and what changes sides with it.
    struct Channel {
        Ref<AudioSource> source;
        const AudioSubItem* subItem = nullptr;
        AudioFader fader;
        float fade = 1;
        bool paused = false;  // it was playing when the pause came
    };
    // What begins anew each time the object is handed out.
    struct Run {
        double time = 0, playTime = -1, playStartTimeLocal = -1;
        double playStartTimeSystem = -1, playScheduledTimeDsp = -1, dspTimeRemainingAtPause = -1;
        bool isInactive = true, stopRequested = false;
        bool paused = false, pauseWithFadeOutRequested = false, applicationPaused = false;
        bool finishSequence = false, sequenceBroken = false;
        int loopSequenceCount = 0;  // of the items after the first
    };

    void Clear();
    void StartSource(double dspTime, bool scheduled);
    void StopNow();
    Routine StopLater(float fadeOutLength, float seconds);
    void PauseNow();
    Routine PauseLater(float seconds);

    bool StopsAfterFade() const { return stopAfterFadeOut && !run.pauseWithFadeOutRequested; }
    void ResetFader(Channel& channel);
    void FadeOutAtEnd();
    void StepFades();
    float FadeOf(const Channel& channel, bool& finishedFadeOut) const;
    void SetFade(Channel& channel, float fade);
    float CategoryFactor() const;
    void ApplyVolume(const Channel& channel);

    double EndPosition() const;
    bool IsLoopSequenceMode() const;
    void ContinueSequence();
    void ScheduleNextItem();
    void OverrideDistances(Vector2 range);
    void SetDistances(Vector2 range);

    Channel primary, secondary;
    Run run;
    Ref<Sound> audioID;
    const SoundCategorySettings* category = nullptr;
    float volumeExcludingCategory = 1, volumeFromScriptCall = 1;
    int lastChosenSubItemIndex = -1;
    std::optional<Vector2> savedDistances;
    RoutineHandle pausing;
    bool isLive = false;
};
