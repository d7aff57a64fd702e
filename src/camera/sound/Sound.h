#pragma once

#include "camera/sound/AudioObject.h"
#include "camera/sound/AudioSubItem.h"
#include "camera/sound/SoundCategorySettings.h"
#include "core/data/DatabaseEntry.h"
#include "engine/system/Json.h"

class SoundDatabase;

// How a sound is to be played. Times are seconds; "dsp" times are those of the audio clock, Mixer::Now.
struct SoundRequest {
    float volume = 1;
    Vector3 worldPosition;
    SceneObject* parentObj = nullptr;  // the sound moves with it, and ends when it is hidden
    float delay = 0;
    float startTime = 0;  // how much of the beginning is left out
    AudioObject* useExistingAudioObj = nullptr;
    double dspTime = 0;  // 0 is "not scheduled"
};

// A named sound, and the way to all of them: Sound::Play("pop"). A play gives its object, or none, without a word,
// when the name is unknown, the sound would be silent, or it was played a moment ago.
class Sound : public DatabaseEntryOf<SoundDatabase, Sound, SoundCategorySettings> {
    OBJECT(Sound, DatabaseEntry)
public:
    using AudioSubItem = ::AudioSubItem;
    using Playing = Spawned<AudioObject>;

    enum class LoopMode {
        DoNotLoop = 0,
        LoopSubitem = 1,
        LoopSequence = 2,  // and 3, which has no name
        PlaySequenceAndLoopLast = 4,
        IntroLoopOutroSequence = 5,  // the last but one loops until AudioObject::FinishSequence
    };
    enum class AudioPickSubItemMode {
        Disabled,
        Random,
        RandomNotSameTwice,
        Sequence,
        SequenceWithRandomStart,
        AllSimultaneously,
        TwoSimultaneously,
        StartLoopSequenceWithFirst,
        RandomNotSameTwiceOddsEvens,
    };

    float Volume = 1;
    bool DestroyOnLoad = true;  // else it outlives the scene
    float MinTimeBetweenPlayCalls = 0.1f;
    int MaxInstanceCount = 0;  // beyond it the oldest gives way; 0 is no limit
    float Delay = 0;
    float SpatialBlend = 0;
    LoopMode Loop = LoopMode::DoNotLoop;
    int LoopSequenceCount = 0;
    float LoopSequenceOverlap = 0, LoopSequenceRandomDelay = 0;
    float LoopSequenceRandomVolume = 0, LoopSequenceRandomPitch = 0;
    bool OverrideAudioSourceSettings = false;
    float AudioSourceMinDistance = 1, AudioSourceMaxDistance = 500;
    AudioPickSubItemMode SubItemPickMode = AudioPickSubItemMode::RandomNotSameTwice;
    std::vector<AudioSubItem> SubItems;

    // In front of the listener; nothing without one.
    Playing Play(float volume = 1, float delay = 0, float startTime = 0);
    Playing Play(SceneObject& parentObj, float volume = 1, float delay = 0, float startTime = 0);
    Playing Play(Vector3 worldPosition, SceneObject* parentObj = nullptr, float volume = 1, float delay = 0,
                 float startTime = 0);
    Playing PlayScheduled(double dspTime, Vector3 worldPosition, SceneObject* parentObj = nullptr, float volume = 1,
                          float startTime = 0);
    // When that one's clip ends, at its place.
    Playing PlayAfter(AudioObject& playingAudio, double deltaDspTime = 0, float volume = 1, float startTime = 0);
    // Of several objects that it starts, the last.
    Playing Play(const SoundRequest& request) { return PlayInChain(request, nullptr); }
    // Whether any was playing. A negative length, here and below, is each sub-item's own fade.
    bool Stop(float fadeOutLength = -1);

    void Initialize();
    void UnloadAudioClip();
    // Whether it is a sequence, so that those settings count.
    bool ExtraSettingsVisible() const;

    // The same by name.
    static Playing Play(std::string_view audioId, float volume = 1, float delay = 0, float startTime = 0);
    static Playing Play(std::string_view audioId, SceneObject& parentObj, float volume = 1, float delay = 0,
                        float startTime = 0);
    static Playing Play(std::string_view audioId, Vector3 worldPosition, SceneObject* parentObj = nullptr,
                        float volume = 1, float delay = 0, float startTime = 0);
    static Playing Play(Sound* sndItem, const SoundRequest& request);
    static Playing PlayScheduled(std::string_view audioId, double dspTime, Vector3 worldPosition,
                                 SceneObject* parentObj = nullptr, float volume = 1, float startTime = 0);
    static Playing PlayAfter(std::string_view audioId, AudioObject& playingAudio, double deltaDspTime = 0,
                             float volume = 1, float startTime = 0);
    static bool Stop(std::string_view audioId, float fadeOutLength = -1);
    static Sound* GetAudioItem(std::string_view audioId);
    static Sound* GetAudioItem(int id);

    static void StopAll(float fadeOutLength = -1);
    static void StopCategory(std::string_view categoryName, float fadeOutLength = 0);
    static void PauseAll(float fadeOutLength = 0);
    static void PauseCategory(std::string_view categoryName, float fadeOutLength = 0);
    static void UnpauseAll(float fadeInLength = 0);
    static void UnpauseCategory(std::string_view categoryName, float fadeInLength = 0);

    using Objects = std::vector<AudioObject*>;
    static Objects GetPlayingSoundObjects(bool includePausedAudio = false);
    static Objects GetPlayingSoundObjects(const Sound& sound, bool includePausedAudio = false);
    static Objects GetPlayingSoundObjects(std::string_view audioId, bool includePausedAudio = false);
    // Or a literal would pass for the flag.
    static Objects GetPlayingSoundObjects(const char* audioId, bool includePausedAudio = false) {
        return GetPlayingSoundObjects(std::string_view(audioId), includePausedAudio);
    }
    static Objects GetPlayingSoundObjectsInCategory(std::string_view categoryName, bool includePausedAudio = false);

    // Changes reach the sounds that are playing. An unknown category has the volume 0.
    static float GetCategoryVolume(std::string_view name);
    static void SetCategoryVolume(std::string_view name, float volume);
    static bool SoundMuted() { return soundMuted; }
    static void SetSoundMuted(bool value);
    static float MasterVolume() { return masterVolume; }
    // A change of 0.01 or less is ignored.
    static void SetMasterVolume(float value);

    static AudioListener* GetCurrentAudioListener();
    // Answers the requests of AudioController from now on.
    static void Install();

private:
    // The sounds whose sub-items have led to a play, the nearest first.
    struct Chain {
        const Sound* sound;
        const Chain* outer;
    };

    Playing PlayInChain(const SoundRequest& request, const Chain* outer);
    bool ClosesRing(const Chain* outer);
    void MakeRoom();
    std::vector<int> ChooseSubItems(int& last, bool continues) const;
    int ChooseRandomSubitem(bool allowSameElementTwiceInRow, int last, bool switchOddsEvens = false) const;
    Playing PlayAudioSubItem(const AudioSubItem& subItem, const SoundRequest& request, const Chain& chain);
    AudioObject* CreateAudioObject(const SoundRequest& request) const;
    void Start(AudioObject& object, const AudioSubItem& subItem, const SoundRequest& request, float itemVolume) const;

    JsonValue Clips;  // how the build makes them; see tools/synth

    int lastChosen = -1;
    double lastPlayedTime = -1;
    bool isInitialized = false, ringReported = false;

    static inline bool soundMuted = false;
    static inline float masterVolume = 1;
};
ENUM(Sound::LoopMode, DoNotLoop, LoopSubitem, LoopSequence, PlaySequenceAndLoopLast, IntroLoopOutroSequence)
ENUM(Sound::AudioPickSubItemMode, Disabled, Random, RandomNotSameTwice, Sequence, SequenceWithRandomStart,
     AllSimultaneously, TwoSimultaneously, StartLoopSequenceWithFirst, RandomNotSameTwiceOddsEvens)
