/*
 * Settles where the older profile server is and whether this platform uploads to it. Only the
 * platform's own setting is cached; the host and the secrets are looked up at each call, so a
 * change of those counts at once.
 */
#include "online/legacy/ServerProfilesConfig.h"

#include "core/collections/ExList.h"
#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/network/ServerAddresses.h"
#include "online/network/ServerConfig.h"

FIELDS(ServerProfilesConfig::URLByPlatform, URL, Platforms)
FIELDS(ServerProfilesConfig, defaultURL, defaultProfileURL, overrideProfileURL, anyPlatform, uploadProfiles)

const ServerProfilesConfig& ServerProfilesConfig::Get() {
    static const ServerProfilesConfig defaults;
    return Instance() ? *Instance() : defaults;
}

const std::string& ServerProfilesConfig::URLOf(PlatformType platform) const {
    // The first entry that lists the platform wins, so the order of the overrides matters.
    for (const URLByPlatform& entry : overrideProfileURL)
        if (ExList::Contains(entry.Platforms, platform)) return entry.URL;
    return defaultProfileURL;
}

std::string ServerProfilesConfig::ProfileURL() {
    static constexpr std::string_view secrets[] = {ServerDataTransfer::KeyPrefixSecret, ServerConfig::SoleSecret};
    if (cachedProfileURL.empty()) cachedProfileURL = Get().URLOf(CurrentBundle::Platform());
    return ServerAddresses::Resolve(WebService::OlderProfiles, cachedProfileURL, secrets);
}

bool ServerProfilesConfig::IsProfileUploadEnabled() {
    // The comparison turns the list's meaning round. With the defaults, WEB is listed and gives
    // true != true, so no upload; an unlisted platform gives false != true, so it uploads.
    return ExList::Contains(Get().uploadProfiles, CurrentBundle::Platform()) != Get().anyPlatform;
}
