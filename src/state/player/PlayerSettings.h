#pragma once

#include "core/GameVersion.h"
#include "core/data/DataAssetInstance.h"
#include "core/data/TypeSerialized.h"
#include "core/platform/PlatformType.h"

class PlayerLoaderBase;

class PlayerSettings : public DataAssetInstance<PlayerSettings> {
    OBJECT(PlayerSettings, Object)
public:
    PlayerSettings();
    // Without a file, the values below.
    static const PlayerSettings& Get();

    // For the platform of this build. It throws when the data names no loader.
    Owned<PlayerLoaderBase> CreateLoader() const;

    int SocialLevel = 1;
    // A profile that was saved by a version below it starts anew.
    GameVersion ResetVersion;

private:
    TypeSerialized Loader;  // the local one
    std::map<PlatformType, TypeSerialized> PlatformLoaders;
};
