#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/data/SoundId.h"
#include "engine/scene/Component.h"
#include "state/items/DisplayType.h"

class AudioObject;
class ComponentJobQueueData;
class EntityData;
class ItemData;
class Sound;

// The player's two switches, which the device remembers; the music; and the sounds of items and production.
// It wakes after the listener and the player.
class SoundManager : public Component {
    OBJECT(SoundManager, Component)
public:
    struct ItemSound {
        RECORD(ItemSound)
        Ref<ItemData> id;
        SoundId soundID;
    };
    // Of one kind, or of a whole folder of kinds.
    struct EntitySound {
        RECORD(EntitySound)
        Ref<EntityData> id;
        DatabaseCategory category;
        SoundId soundID;
    };

    static SoundManager* Instance() { return instance; }
    // Null without a manager, or without that sound.
    static Sound* SoundCongrats();
    static Sound* SoundPurchase();

    static bool Sfx() { return sfx; }
    static bool Music() { return music; }
    // These five do nothing without a manager.
    static void ToggleSound(bool value);
    static void ToggleMusic(bool value);
    static void PlayMusic();
    static void StopMusic();
    // Of the effects alone, and without touching their switch.
    static void ForceMute(bool value);
    static AudioObject* GetCurrentMusic();

    void OnWake() override;

private:
    Routine MuteMusicLater();
    void FollowProduction();
    void OnItemShown(int id, double count, SceneObject*, DisplayType, bool);
    void OnStorageUpgraded();
    template <auto Sounds, class Subject> void OnProduction(ComponentJobQueueData& queue, Subject&);

    // Also the keys of the switches among the preferences.
    std::string sfxCategory = "SFX", musicCategory = "Music";
    SoundId congrats, purchase;
    std::vector<ItemSound> soundsOnGet, soundsOnSpend;
    std::vector<EntitySound> soundsOnStart, soundsOnEnd, soundsOnCollect;

    Ref<Sound> musicData;
    RoutineHandle mutingMusic;

    static inline Ref<SoundManager> instance;
    static inline bool sfx = false, music = false;
};
