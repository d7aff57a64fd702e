#pragma once

#include "core/data/DataAssetInstance.h"

// The links and contacts that the game shows to its players. What isn't set is empty.
class ServerConfig : public DataAssetInstance<ServerConfig> {
    OBJECT(ServerConfig, Object)
public:
    static constexpr int LOADING_TIMEOUT = 10;
    static constexpr float REPEAT_TIMEOUT = 5;
    static constexpr std::string_view SoleSecret = "olderProfilesSalt";

    // The end of the older profile server's signing key, from the Secrets.
    static std::string Sole();
    static const std::string& HelpEmail() { return Get().helpEmail; }
    static const std::string& FormumURL() { return Get().forumURL; }
    static const std::string& PrivacyPolicyURL() { return Get().privacyPolicyURL; }
    static const std::string& LicenceAgreementURL() { return Get().licenceAgreementURL; }
    // A picture for a share, drawn anew each time.
    static std::string BannerURL();

    // To the game's page in the social network's own app, else to the forum. Empty when neither is there.
    static std::string ForumLink();
    static void OpenForum();

private:
    static const ServerConfig& Get();

    std::string helpEmail, forumURL, facebookGroupID, privacyPolicyURL, licenceAgreementURL;
    std::vector<std::string> bannerURLs{""};
};
