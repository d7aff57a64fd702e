#pragma once

#include "core/data/DataAssetInstance.h"
#include "core/platform/PlatformType.h"

// Where each platform finds the older profile server, and which platforms upload to it.
// A URL here is a path on the host that ServerAddresses gives that server, or a whole address.
class ServerProfilesConfig : public DataAssetInstance<ServerProfilesConfig> {
    OBJECT(ServerProfilesConfig, Object)
public:
    static constexpr std::string_view UsualPath = "/profiles/index2.php";

    struct URLByPlatform {
        RECORD(URLByPlatform)
        std::string URL{UsualPath};
        std::vector<PlatformType> Platforms;
    };

    // The whole address; empty while the service is off.
    static std::string ProfileURL();
    static bool IsProfileUploadEnabled();
    // What the list of platforms means.
    std::string_view GetPlatformsLabel() const { return anyPlatform ? "Exclude Platforms" : "Include Platforms"; }

private:
    static const ServerProfilesConfig& Get();
    const std::string& URLOf(PlatformType platform) const;

    static inline std::string cachedProfileURL;

    std::string defaultURL, defaultProfileURL{UsualPath};  // nothing reads the first
    std::vector<URLByPlatform> overrideProfileURL;
    bool anyPlatform = true;
    std::vector<PlatformType> uploadProfiles{PlatformType::WEB};
};
