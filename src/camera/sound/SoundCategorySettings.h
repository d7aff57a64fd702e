#pragma once

#include "core/data/DatabaseSettings.h"

class AudioObject;

// What the sounds of one folder share.
class SoundCategorySettings : public DatabaseSettings {
    OBJECT(SoundCategorySettings, DatabaseSettings)
public:
    float volume = 1;
    bool PlayWithZeroVolume = false;
    Ref<AudioObject> AudioObjectPrefab;
    bool UsePooledSoundObjects = true;
    bool EqualPowerCrossfade = false;

    // The player's share of the volume, from 0 to 1. It isn't saved, and sounds that play learn of a change only
    // through Sound::SetCategoryVolume.
    float Volume() const { return 1 - Shared().globalVolume; }
    void SetVolume(float value) const;
    float VolumeTotal() const { return volume * Volume(); }
    void SetVolumeTotal(float value) const { SetVolume(volume > 0 ? value / volume : value); }

private:
    // A sound with settings of its own still obeys the switch of its category.
    const SoundCategorySettings& Shared() const;

    mutable float globalVolume = 0;
};
