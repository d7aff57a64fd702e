#include "online/network/ServerConfig.h"

#include "core/collections/ExList.h"
#include "core/platform/ExternalAppTools.h"
#include "core/platform/NativeTools.h"
#include "engine/object/Fields.h"
#include "online/network/ServerAddresses.h"
#include "state/profile/Secrets.h"

FIELDS(ServerConfig, helpEmail, forumURL, facebookGroupID, privacyPolicyURL, licenceAgreementURL, bannerURLs)

const ServerConfig& ServerConfig::Get() {
    // The getters return references into this object, so it has to outlive the call.
    static const ServerConfig defaults;
    return Instance() ? *Instance() : defaults;
}

std::string ServerConfig::Sole() { return Secrets::Get(SoleSecret); }
std::string ServerConfig::BannerURL() { return ExList::GetRandom(Get().bannerURLs); }

std::string ServerConfig::ForumLink() {
    static constexpr std::pair<std::string_view, std::string_view> apps[] = {{"com.facebook.katana", "fb://page/"},
                                                                             {"com.facebook.lite", "fblite://page/"}};
    if (const std::string& group = Get().facebookGroupID; !group.empty()) {
        for (auto [package, link] : apps)
            if (ExternalAppTools::CheckPackageAppIsPresent(package)) return std::string(link) + group;
        ExternalAppTools::CheckPackageAppIsPresentFinalize();
    }
    return FormumURL().empty() ? ServerAddresses::OnStandIn("/game-page") : FormumURL();
}

void ServerConfig::OpenForum() {
    if (const std::string link = ForumLink(); !link.empty()) NativeTools::OpenURL(link);
}
