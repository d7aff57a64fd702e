/*
 * Keeps the effects and music switches in step with the preferences and the category volumes, and
 * turns item and production events into sounds. OnWake restores both switches and then subscribes;
 * production is followed only once PlayerEntities reports a load. The static calls work through
 * the one instance that OnWake sets.
 */
#include "camera/sound/SoundManager.h"

#include "camera/sound/SoundDatabase.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Preferences.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(SoundManager::ItemSound, id, soundID)
FIELDS(SoundManager::EntitySound, id, category, soundID)
FIELDS(SoundManager, sfxCategory, musicCategory, congrats, purchase, soundsOnGet, soundsOnSpend, soundsOnStart,
       soundsOnEnd, soundsOnCollect)

// Time for the music's own fade.
static constexpr float MusicMuteDelay = 1;

static void StoreSwitch(std::string_view key, bool on) {
    Preferences::SetInt(key, on);
    Preferences::Save();
}

void SoundManager::OnWake() {
    // Set first, since the toggles below return at once without an instance.
    instance = this;
    std::vector<Sound*> pieces = SoundDatabase::Instance().GetByCategory({DatabaseCategory(musicCategory)});
    musicData = pieces.empty() ? nullptr : pieces.front();
    // A switch that was never stored reads as 1, so both start on. Toggling also writes the value
    // back.
    ToggleSound(Preferences::GetInt(sfxCategory, 1) == 1);
    ToggleMusic(Preferences::GetInt(musicCategory, 1) == 1);

    if (PlayerItems* items = PlayerItems::Current()) items->ItemUpdatedEventEnd.Add<&SoundManager::OnItemShown>(this);
    ItemStorage::OnStorageUpdate.Add<&SoundManager::OnStorageUpgraded>(this);
    PlayerEntities::OnLoaded.Add<&SoundManager::FollowProduction>(this);
}

Sound* SoundManager::SoundCongrats() { return instance ? Sound::GetAudioItem(instance->congrats) : nullptr; }
Sound* SoundManager::SoundPurchase() { return instance ? Sound::GetAudioItem(instance->purchase) : nullptr; }

// The switches

void SoundManager::ToggleSound(bool value) {
    if (!instance) return;
    sfx = value;
    Sound::SetCategoryVolume(instance->sfxCategory, value ? 1 : 0);
    StoreSwitch(instance->sfxCategory, value);
}

void SoundManager::ForceMute(bool value) {
    // Full volume needs both no mute and the switch on: ForceMute(false) while sfx is off still
    // gives 0.
    if (instance) Sound::SetCategoryVolume(instance->sfxCategory, !value && sfx ? 1 : 0);
}

void SoundManager::ToggleMusic(bool value) {
    if (!instance) return;
    music = value;
    value ? PlayMusic() : StopMusic();
    StoreSwitch(instance->musicCategory, value);
}

void SoundManager::PlayMusic() {
    if (!instance) return;
    // Raised before the play, because a sound that would be silent gives no object.
    Sound::SetCategoryVolume(instance->musicCategory, 1);
    if (instance->musicData) instance->musicData->Play();
    // A mute still waiting from StopMusic would otherwise silence the music that was just started.
    instance->mutingMusic.Stop();
}

void SoundManager::StopMusic() {
    if (!instance) return;
    if (instance->musicData) instance->musicData->Stop();
    // The wait leaves the fade time to be heard. On an inactive object the category is muted at
    // once instead.
    if (instance->GetObject().IsActiveInScene())
        instance->StartRoutine(instance->mutingMusic, instance->MuteMusicLater());
    else Sound::SetCategoryVolume(instance->musicCategory, 0);
}

Routine SoundManager::MuteMusicLater() {
    co_await Seconds(MusicMuteDelay);
    Sound::SetCategoryVolume(musicCategory, 0);
}

AudioObject* SoundManager::GetCurrentMusic() {
    if (!instance || !instance->musicData) return nullptr;
    // Searched anew on each call, so no pointer to a finished play is kept.
    for (AudioObject* object : AudioObject::Live())
        if (instance->musicData == object->AudioID() && object->IsPlaying()) return object;
    return nullptr;
}

// What happens in the game

void SoundManager::OnItemShown(int id, double count, SceneObject*, DisplayType, bool) {
    // The sign of count picks the list: 5 looks in soundsOnGet, -5 in soundsOnSpend, and 0 plays
    // nothing. Changes that come before the player has loaded stay silent too.
    if (!sfx || count == 0 || !Player::Current()->Loaded()) return;
    for (const ItemSound& record : count > 0 ? soundsOnGet : soundsOnSpend)
        if (record.id && record.id->id == id) Sound::Play(record.soundID);
}

void SoundManager::OnStorageUpgraded() { Sound::Play(congrats); }

// One body serves three events: Sounds is the list to search, and Subject only fits the signature
// of the event. An entity without a view plays nothing, as the sound is played on that view.
template <auto Sounds, class Subject> void SoundManager::OnProduction(ComponentJobQueueData& queue, Subject&) {
    SceneObject* view = queue.Entity() ? queue.Entity()->ViewGameObject() : nullptr;
    if (!view) return;
    const EntityData& kind = queue.Entity()->GetEntityData();
    // The category counts only when it is set, so a record that leaves it out can match by id
    // alone. Every record that matches plays.
    for (const EntitySound& record : this->*Sounds)
        if (record.id == &kind || (record.category.IsSet() && record.category == kind.Category()))
            Sound::Play(record.soundID, *view);
}

void SoundManager::FollowProduction() {
    using Queue = ComponentJobQueueData;
    // Taken off at the first load, so that a later one doesn't subscribe the three handlers again.
    PlayerEntities::OnLoaded.Remove<&SoundManager::FollowProduction>(this);
    Queue::OnGlobalProduceBegin.Add<&Self::OnProduction<&Self::soundsOnStart, EntityJob>>(this);
    Queue::OnGlobalProduceFinish.Add<&Self::OnProduction<&Self::soundsOnEnd, EntityJob>>(this);
    Queue::OnGlobalDropClaimed.Add<&Self::OnProduction<&Self::soundsOnCollect, EntityDrop>>(this);
}
