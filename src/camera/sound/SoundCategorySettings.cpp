/*
 * Keeps the player's volume as what is missing from 1, so 0.3 is stored as 0.7. It is kept in the
 * settings that the database has under this name, else in the object itself.
 */
#include "camera/sound/SoundCategorySettings.h"

#include "camera/sound/SoundDatabase.h"
#include "engine/object/Fields.h"

FIELDS(SoundCategorySettings, volume, PlayWithZeroVolume, AudioObjectPrefab, UsePooledSoundObjects, EqualPowerCrossfade)

void SoundCategorySettings::SetVolume(float value) const { Shared().globalVolume = Clamp01(1 - value); }

const SoundCategorySettings& SoundCategorySettings::Shared() const {
    const SoundCategorySettings* ofFolder = SoundDatabase::Instance().GetSettings(Name);
    return ofFolder ? *ofFolder : *this;
}
