/*
 * Gives access to the player settings and makes the profile loader from them: an entry for the
 * running platform goes before the general Loader.
 */
#include "state/player/PlayerSettings.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "state/profile/PlayerLoaderLocal.h"

FIELDS(PlayerSettings, SocialLevel, ResetVersion, Loader, PlatformLoaders)

PlayerSettings::PlayerSettings() : Loader(PlayerLoaderLocal::StaticType()) {}

const PlayerSettings& PlayerSettings::Get() {
    static const PlayerSettings defaults;
    // Asked anew on each call, so the defaults serve just as long as there is no instance.
    return Instance() ? *Instance() : defaults;
}

Owned<PlayerLoaderBase> PlayerSettings::CreateLoader() const {
    auto own = PlatformLoaders.find(CurrentBundle::Platform());
    const TypeSerialized& type = own == PlatformLoaders.end() ? Loader : own->second;
    Owned<PlayerLoaderBase> loader = type.Create<PlayerLoaderBase>();
    if (!loader) throw std::runtime_error(Format("\"{0}\" is no profile loader", type.Name()));
    return loader;
}
