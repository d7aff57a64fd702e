/*
 * Turns requests to play a sound into running AudioObjects, and controls those that already run.
 * The overloads of Play pack their arguments into a SoundRequest. PlayInChain then picks
 * sub-items, and PlayAudioSubItem either hands the request on to another sound or gets an object
 * and sets it up in Start. Functions that take a name look the sound up and go on through its
 * members. Stopping, pausing and volume changes work on the list of live objects, filtered by
 * sound or category.
 */
#include "camera/sound/Sound.h"

#include "camera/sound/SoundDatabase.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Mixer.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "presentation/effects/AudioController.h"

FIELDS(Sound, Volume, DestroyOnLoad, MinTimeBetweenPlayCalls, MaxInstanceCount, Delay, SpatialBlend, Loop,
       LoopSequenceCount, LoopSequenceOverlap, LoopSequenceRandomDelay, LoopSequenceRandomVolume,
       LoopSequenceRandomPitch, OverrideAudioSourceSettings, AudioSourceMinDistance, AudioSourceMaxDistance,
       SubItemPickMode, SubItems, Clips)

static constexpr std::string_view SoundPool = "Sounds";
static constexpr float GiveWayFade = 0.2f;

// These two give the events a plain function to call; the object that Play returns is dropped.
static void Answer2D(std::string_view audioId, float volume) { Sound::Play(audioId, volume); }
static void Answer3D(std::string_view audioId, Vector3 position, float volume) {
    Sound::Play(audioId, position, nullptr, volume);
}

void Sound::Install() {
    AudioController::OnAudioRequested2D.AddOnce<&Answer2D>();
    AudioController::OnAudioRequested3D.AddOnce<&Answer3D>();
}

AudioListener* Sound::GetCurrentAudioListener() { return AudioListener::Current(); }
Sound* Sound::GetAudioItem(std::string_view audioId) { return SoundDatabase::Instance()[audioId]; }
Sound* Sound::GetAudioItem(int id) { return SoundDatabase::Instance()[id]; }

bool Sound::ExtraSettingsVisible() const {
    using enum LoopMode;
    return Loop == LoopSequence || Loop == PlaySequenceAndLoopLast || Loop == IntroLoopOutroSequence;
}

// Covers the clips that the sub-items hold themselves. Those of a sound that is merely named by a
// sub-item are left alone.
void Sound::UnloadAudioClip() {
    for (const AudioSubItem& subItem : SubItems)
        if (subItem.Clip) subItem.Clip->Unload();
}

// Picking

void Sound::Initialize() {
    // Runs once, so later changes to the sub-items or their probabilities don't reach the sums.
    if (std::exchange(isInitialized, true)) return;
    // The owner has to be set before the weights are worked out, because IsValid compares its name
    // with the one the sub-item refers to.
    for (int index = 0; AudioSubItem & subItem : SubItems) {
        subItem.Item = this;
        subItem.SubItemId = index++;
    }
    auto excludesOthers = [](const AudioSubItem& subItem) { return subItem.IsValid() && subItem.DisableOtherSubitems; };
    bool exclusive = std::ranges::any_of(SubItems, excludesOthers);
    // As soon as one valid sub-item excludes the others, those without that flag weigh nothing.
    auto weightOf = [&](const AudioSubItem& subItem) {
        return subItem.IsValid() && (!exclusive || subItem.DisableOtherSubitems) ? subItem.Probability : 0;
    };
    float sum = 0, sumSoFar = 0;
    for (const AudioSubItem& subItem : SubItems) sum += weightOf(subItem);
    // Without any weight the sums stay at -1, and a random choice then falls through to the last
    // sub-item.
    if (sum <= 0) return;
    // Running sums, scaled to end at 1: probabilities 1, 1, 2 give 0.25, 0.5, 1. A valid one of
    // weight 0 repeats the sum before it and so can't be drawn by its sum; an invalid one keeps
    // -1.
    for (AudioSubItem& subItem : SubItems)
        if (subItem.IsValid()) subItem.SummedProbability = (sumSoFar += weightOf(subItem)) / sum;
}

// Gives the indices to play now. The caller's place, last, is read and moved on here; it is -1
// before the first pick, and stays as it was for an empty list, Disabled and AllSimultaneously.
std::vector<int> Sound::ChooseSubItems(int& last, bool continues) const {
    using Mode = AudioPickSubItemMode;
    const int count = int(SubItems.size());
    if (count == 0) return {};
    // A single sub-item is played whatever the mode, even Disabled.
    if (count == 1) return {last = 0};
    // Wraps round: of three sub-items, 2 is followed by 0, and so is the initial -1.
    const int next = (last + 1) % count;
    switch (SubItemPickMode) {
    case Mode::Disabled: return {};
    case Mode::Random: return {last = ChooseRandomSubitem(true, last)};
    case Mode::RandomNotSameTwice: return {last = ChooseRandomSubitem(false, last)};
    case Mode::RandomNotSameTwiceOddsEvens: return {last = ChooseRandomSubitem(false, last, true)};
    case Mode::Sequence: return {last = next};
    case Mode::SequenceWithRandomStart: return {last = last == -1 ? Random::Range(0, count) : next};
    // A fresh play begins at the first; a play on an existing object goes on from where that one
    // was.
    case Mode::StartLoopSequenceWithFirst: return {last = continues ? next : 0};
    // The second draw avoids the first, and the first draw of the next play avoids this second
    // one.
    case Mode::TwoSimultaneously: {
        int first = ChooseRandomSubitem(false, last);
        return {first, last = ChooseRandomSubitem(false, first)};
    }
    // Invalid sub-items are in the list too; PlayAudioSubItem starts nothing for one without a
    // clip.
    case Mode::AllSimultaneously: {
        std::vector<int> all(SubItems.size());
        std::iota(all.begin(), all.end(), 0);
        return all;
    }
    }
    return {last = 0};
}

// Draws a number and takes the first sub-item whose running sum exceeds it. To avoid the last one,
// its share is cut out of the range and the sums behind it move down. With sums 0.25, 0.5, 1 and
// last 0, the draw lies below 0.75 and the second sum becomes 0.25: a draw of 0.2 gives index 1,
// one of 0.3 gives index 2.
int Sound::ChooseRandomSubitem(bool allowSameElementTwiceInRow, int last, bool switchOddsEvens) const {
    const int count = int(SubItems.size());
    const bool avoidsLast = !allowSameElementTwiceInRow && last >= 0 && last < count;
    float lastShare = 0;
    if (avoidsLast) {
        // Invalid ones have no sum, so the one before it may lie further back.
        float before = 0;
        for (int i = 0; i < last; ++i) before = std::max(before, SubItems[i].SummedProbability);
        lastShare = std::max(SubItems[last].SummedProbability - before, 0.f);
    }
    // The cap keeps the draw below a sum of 1 even if the random value is 1 itself.
    const float drawn = std::min(Random::Value(), 0.9999f) * (1 - lastShare);
    for (int i = 0; i < count - 1; ++i) {
        float sum = SubItems[i].SummedProbability;
        // Passes over indices of the same parity as the last. A last of -1 counts as odd, so the
        // first pick passes over 1, 3 and so on.
        if (switchOddsEvens && (i & 1) == (last & 1)) continue;
        // The last one may repeat if it excludes others and its sum is 1. With sums 0, 1, 1 and
        // last 1, skipping it would end at index 2, which it excludes.
        if (avoidsLast && i == last && !(sum == 1 && SubItems[i].DisableOtherSubitems)) continue;
        if (avoidsLast && i > last) sum -= lastShare;
        if (sum > drawn) return i;
    }
    // The final sub-item takes what is left of the range, so the loop needn't test it. It is also
    // the answer when the loop found nothing to take.
    return count - 1;
}

// Playing

Sound::Playing Sound::Play(float volume, float delay, float startTime) {
    // Without a listener there is no place to play at, so nothing starts. The sound is put just
    // ahead of the listener, without a parent, and doesn't move along with it.
    AudioListener* listener = GetCurrentAudioListener();
    if (!listener) return {};
    return Play(listener->GetObject().Position() + listener->GetObject().Forward(), nullptr, volume, delay, startTime);
}

Sound::Playing Sound::Play(SceneObject& parentObj, float volume, float delay, float startTime) {
    return Play(parentObj.Position(), &parentObj, volume, delay, startTime);
}

Sound::Playing Sound::Play(Vector3 worldPosition, SceneObject* parentObj, float volume, float delay, float startTime) {
    return Play(SoundRequest{volume, worldPosition, parentObj, delay, startTime});
}

Sound::Playing Sound::PlayScheduled(double dspTime, Vector3 worldPosition, SceneObject* parentObj, float volume,
                                    float startTime) {
    return Play(SoundRequest{volume, worldPosition, parentObj, 0, startTime, nullptr, dspTime});
}

// Takes over the place and the parent of the playing object. If that ends at 12.5 on the audio
// clock, a delta of 0.5 starts this at 13, while a negative delta makes the two overlap.
Sound::Playing Sound::PlayAfter(AudioObject& playingAudio, double deltaDspTime, float volume, float startTime) {
    const SceneObject& place = playingAudio.GetObject();
    return PlayScheduled(playingAudio.EndsAtDspTime() + deltaDspTime, place.Position(), place.Parent(), volume,
                         startTime);
}

// Plays this sound for a request, whether asked for directly or named by a sub-item of another
// sound. The outer chain lists the sounds that led here; its links live on the stack of the calls
// in progress. Several objects may start, but the last one is returned.
Sound::Playing Sound::PlayInChain(const SoundRequest& request, const Chain* outer) {
    Initialize();
    if (ClosesRing(outer)) return {};
    const double now = Mixer::Now();
    // Comes before MakeRoom, so that a refused call doesn't stop a running instance. With a
    // minimum of 0.1, calls at 5.00, 5.05 and 5.12 play the first and third: the refused one
    // doesn't move the mark. Scheduled requests aren't held back.
    if (request.dspTime == 0 && lastPlayedTime > 0 && now - lastPlayedTime < MinTimeBetweenPlayCalls) return {};
    MakeRoom();
    lastPlayedTime = now;

    // An object keeps its place in the sequence of the outermost sound: those that this names must not move it.
    AudioObject* existing = request.useExistingAudioObj;
    int& last = existing && !outer ? existing->lastChosenSubItemIndex : lastChosen;
    Playing started;
    for (int index : ChooseSubItems(last, existing)) {
        Playing object = PlayAudioSubItem(SubItems[index], request, {this, outer});
        if (!object) continue;
        // When sounds are nested, the inner one has written itself here first and the outer one
        // overwrites it on the way back. The object thus ends up with the sound that was asked
        // for, and with that sound's place in the sequence.
        object->audioID = this;
        if (!existing) object->lastChosenSubItemIndex = lastChosen;
        if (OverrideAudioSourceSettings) object->OverrideDistances({AudioSourceMinDistance, AudioSourceMaxDistance});
        started = object;
    }
    return started;
}

// If A names B and B names A, the second visit to A finds it in the chain and plays nothing;
// otherwise the calls could go round without end. It is logged once for each sound.
bool Sound::ClosesRing(const Chain* outer) {
    while (outer && outer->sound != this) outer = outer->outer;
    if (outer && !std::exchange(ringReported, true))
        Log::Error(Format("The sub-items of the sound {0} lead back to it", Name()));
    return outer;
}

// Stops at most one object for each new play. With a limit of 3 and 3 playing, the oldest that
// isn't fading out yet gets a short fade, so 4 may overlap for a moment. If all 3 are fading
// already, none is touched. With more than 3, the oldest of all is cut off without a fade.
void Sound::MakeRoom() {
    if (MaxInstanceCount <= 0) return;
    Objects playing = GetPlayingSoundObjects(*this);
    if (std::ssize(playing) < MaxInstanceCount) return;
    const bool exceeded = std::ssize(playing) > MaxInstanceCount;
    if (!exceeded) std::erase_if(playing, std::mem_fn(&AudioObject::IsFadingOut));
    if (playing.empty()) return;
    std::ranges::min(playing, {}, &AudioObject::StartedPlayingAtTime)->Stop(exceeded ? 0 : GiveWayFade);
}

Sound::Playing Sound::PlayAudioSubItem(const AudioSubItem& subItem, const SoundRequest& request, const Chain& chain) {
    // The request goes on unchanged, so volume, place and any existing object reach the named
    // sound. This sub-item's own volume, pitch and delays aren't used, nor are those of this
    // sound.
    if (subItem.SubItemType == AudioSubItem::Type::Item) {
        Sound* named = GetAudioItem(subItem.ItemModeAudioID);
        return named ? named->PlayInChain(request, &chain) : nullptr;
    }
    if (!subItem.Clip) return {};

    // Factors of 0.8, 0.5 and 1 give 0.4, and a random volume of 0.1 spreads that over 0.3 to 0.5.
    // The result is limited to 0..1 only where there is a random part.
    float itemVolume = subItem.Volume * Volume * request.volume;
    if (subItem.RandomVolume != 0 || LoopSequenceRandomVolume != 0)
        itemVolume = Clamp01(itemVolume + Random::Range(-1.f, 1.f) * (subItem.RandomVolume + LoopSequenceRandomVolume));
    // A play that would be silent gets no object at all, so raising the volume later doesn't bring
    // it in.
    if (!Settings().PlayWithZeroVolume && (itemVolume * Settings().VolumeTotal() <= 0 || masterVolume <= 0)) return {};
    if (!Settings().AudioObjectPrefab) {
        Log::Error("Audio Prefab for sound " + Name() + " is not set");
        return {};
    }

    AudioObject* object = request.useExistingAudioObj ? request.useExistingAudioObj : CreateAudioObject(request);
    // An existing object may have gone back to its pool since the caller got hold of it; setting
    // it up then would disturb the pool.
    if (!object || !object->isLive) return {};
    Start(*object, subItem, request, itemVolume);
    return object;
}

// Null where it could not run: under a hidden parent, or in a scene that is being unloaded.
AudioObject* Sound::CreateAudioObject(const SoundRequest& request) const {
    if (request.parentObj && !request.parentObj->IsActiveInScene()) return nullptr;
    const SceneObject& original = Settings().AudioObjectPrefab->GetObject();
    // Sounds that outlive their scene are instantiated even when pooling is on.
    SceneObject* copy = DestroyOnLoad && Settings().UsePooledSoundObjects
                            ? Pool::Get(SoundPool).Spawn(original, request.worldPosition).Get()
                            : &Instantiate(original, request.worldPosition);
    if (!copy) return nullptr;
    // Checked before the parent is set. A copy that came out inactive is destroyed, not left
    // behind in the scene.
    if (!copy->IsActiveInScene()) return Destroy(copy), nullptr;
    if (!DestroyOnLoad) Scenes::KeepAcrossScenes(*copy);
    if (request.parentObj) copy->SetParent(request.parentObj);
    return copy->GetComponent<AudioObject>();
}

// Sets up the whole source before it is started, for a new object as well as for one that goes on
// with its next item.
void Sound::Start(AudioObject& object, const AudioSubItem& subItem, const SoundRequest& request,
                  float itemVolume) const {
    AudioSource& source = object.PrimaryAudioSource();
    object.primary.subItem = &subItem;
    object.GetObject().SetName("SoundObject:" + subItem.Clip->Name());
    source.SetClip(subItem.Clip);
    source.SetPan(subItem.Pan2D);
    source.spatialBlend = SpatialBlend;
    source.SetLoop(Loop == LoopMode::LoopSubitem);
    source.SetEndPosition(subItem.ClipStopTime);
    // Needs the sub-item, the clip and its end from above, since lengths count within the part
    // that is played. A random start takes the place of the requested one.
    object.SetAudioTime(subItem.RandomStartPosition ? Random::Range(0.f, object.ClipLength()) : request.startTime);

    // The item volume already contains the requested volume, which is also stored by itself.
    object.volumeFromScriptCall = request.volume;
    object.volumeExcludingCategory = itemVolume;
    object.category = &Settings();
    // A sound that fades in is silent before the card's thread can hear its first samples.
    object.primary.fade = subItem.FadeIn > 0 ? 0 : 1;
    // Has to follow the volume, category and fade set above, and come before the start.
    object.ApplyVolume(object.primary);

    // The random part is added in semitones, before the conversion, so up and down are equal
    // musical steps: a range of 2 gives speeds from about 0.89 to 1.12.
    float semitones = subItem.PitchShift;
    if (subItem.RandomPitch != 0 || LoopSequenceRandomPitch != 0)
        semitones += Random::Range(-1.f, 1.f) * (subItem.RandomPitch + LoopSequenceRandomPitch);
    source.SetPitch(AudioObject::TransformPitch(semitones));

    // The delays of the request, the sub-item and the sound add up, and the random one can only
    // lengthen them. For a scheduled play they move the start: 0.3 in all turns 10 into 10.3.
    float delay = request.delay + subItem.Delay + Delay;
    if (subItem.RandomDelay > 0) delay += Random::Range(0.f, subItem.RandomDelay);
    if (request.dspTime > 0) object.PlayScheduled(request.dspTime + delay);
    else object.Play(delay);
    if (subItem.FadeIn > 0) object.FadeIn(subItem.FadeIn);
}

bool Sound::Stop(float fadeOutLength) {
    const Objects playing = GetPlayingSoundObjects(*this);
    for (AudioObject* object : playing) object->Stop(fadeOutLength);
    return !playing.empty();
}

// By name

Sound::Playing Sound::Play(std::string_view audioId, float volume, float delay, float startTime) {
    // An unknown name starts nothing and gives a null object, here and in the other functions that
    // play by name.
    Sound* sound = GetAudioItem(audioId);
    return sound ? sound->Play(volume, delay, startTime) : nullptr;
}

Sound::Playing Sound::Play(std::string_view audioId, SceneObject& parentObj, float volume, float delay,
                           float startTime) {
    return Play(audioId, parentObj.Position(), &parentObj, volume, delay, startTime);
}

Sound::Playing Sound::Play(std::string_view audioId, Vector3 worldPosition, SceneObject* parentObj, float volume,
                           float delay, float startTime) {
    return Play(GetAudioItem(audioId), {volume, worldPosition, parentObj, delay, startTime});
}

Sound::Playing Sound::Play(Sound* sndItem, const SoundRequest& request) {
    return sndItem ? sndItem->Play(request) : nullptr;
}

Sound::Playing Sound::PlayScheduled(std::string_view audioId, double dspTime, Vector3 worldPosition,
                                    SceneObject* parentObj, float volume, float startTime) {
    Sound* sound = GetAudioItem(audioId);
    return sound ? sound->PlayScheduled(dspTime, worldPosition, parentObj, volume, startTime) : nullptr;
}

Sound::Playing Sound::PlayAfter(std::string_view audioId, AudioObject& playingAudio, double deltaDspTime, float volume,
                                float startTime) {
    Sound* sound = GetAudioItem(audioId);
    return sound ? sound->PlayAfter(playingAudio, deltaDspTime, volume, startTime) : nullptr;
}

bool Sound::Stop(std::string_view audioId, float fadeOutLength) {
    Sound* sound = GetAudioItem(audioId);
    return sound && sound->Stop(fadeOutLength);
}

// All that play

Sound::Objects Sound::GetPlayingSoundObjects(bool includePausedAudio) {
    // A copy, so callers can stop objects while going through it, even if that changes the live
    // list.
    Objects objects = AudioObject::Live();
    if (!includePausedAudio) std::erase_if(objects, std::not_fn(&AudioObject::IsPlaying));
    return objects;
}

Sound::Objects Sound::GetPlayingSoundObjects(const Sound& sound, bool includePausedAudio) {
    Objects objects = GetPlayingSoundObjects(includePausedAudio);
    // Compares the sound that was asked for, not the owner of the clip. A sound reached through
    // another one's sub-item is therefore neither stopped nor counted towards its limit under its
    // own name.
    std::erase_if(objects, [&](AudioObject* object) { return object->AudioID() != &sound; });
    return objects;
}

Sound::Objects Sound::GetPlayingSoundObjects(std::string_view audioId, bool includePausedAudio) {
    Sound* sound = GetAudioItem(audioId);
    return sound ? GetPlayingSoundObjects(*sound, includePausedAudio) : Objects();
}

Sound::Objects Sound::GetPlayingSoundObjectsInCategory(std::string_view categoryName, bool includePausedAudio) {
    Objects objects = GetPlayingSoundObjects(includePausedAudio);
    std::erase_if(objects, [&](AudioObject* object) { return !object->DoesBelongToCategory(categoryName); });
    return objects;
}

void Sound::StopAll(float fadeOutLength) {
    for (AudioObject* object : GetPlayingSoundObjects()) object->Stop(fadeOutLength);
}

void Sound::StopCategory(std::string_view categoryName, float fadeOutLength) {
    for (AudioObject* object : GetPlayingSoundObjectsInCategory(categoryName)) object->Stop(fadeOutLength);
}

void Sound::PauseAll(float fadeOutLength) {
    for (AudioObject* object : GetPlayingSoundObjects()) object->Pause(fadeOutLength);
}

void Sound::PauseCategory(std::string_view categoryName, float fadeOutLength) {
    for (AudioObject* object : GetPlayingSoundObjectsInCategory(categoryName)) object->Pause(fadeOutLength);
}

void Sound::UnpauseAll(float fadeInLength) {
    // Asks for the unfiltered list, as the test for playing could leave out the very objects that
    // are paused.
    for (AudioObject* object : GetPlayingSoundObjects(true)) object->Unpause(fadeInLength);
}

void Sound::UnpauseCategory(std::string_view categoryName, float fadeInLength) {
    for (AudioObject* object : GetPlayingSoundObjectsInCategory(categoryName, true)) object->Unpause(fadeInLength);
}

// Volumes

static void ReapplyVolumes() {
    // Running objects get a changed volume through this call, so whatever alters a shared volume
    // has to store it first.
    for (AudioObject* object : AudioObject::Live()) object->ApplyVolumes();
}

float Sound::GetCategoryVolume(std::string_view name) {
    const SoundCategorySettings* category = SoundDatabase::Instance().GetSettings(name);
    // An unknown category reads as silent, and setting its volume does nothing.
    return category ? category->Volume() : 0;
}

void Sound::SetCategoryVolume(std::string_view name, float volume) {
    const SoundCategorySettings* category = SoundDatabase::Instance().GetSettings(name);
    if (!category) return;
    category->SetVolume(volume);
    ReapplyVolumes();
}

void Sound::SetSoundMuted(bool value) {
    soundMuted = value;
    ReapplyVolumes();
}

void Sound::SetMasterVolume(float value) {
    // Compares with the stored value, so small steps aren't lost: from 0.5, steps of 0.004 are
    // ignored twice, and the third, at 0.512, is taken. Written as a negation, the test also turns
    // away a value that is not a number.
    if (!(std::abs(value - masterVolume) > 0.01f)) return;
    masterVolume = value;
    ReapplyVolumes();
}
