/*
 * Checks three small foundations of the network code: service addresses that depend on secrets,
 * the link under which the forum opens, and the question whether another app may be looked for.
 * Settings are laid down as JSON and the device is replaced where the installed apps matter.
 */
#include "core/platform/BundleManager.h"
#include "online/network/BundleDataApps.h"
#include "online/network/ServerAddresses.h"
#include "online/network/ServerConfig.h"
#include "state/profile/Secrets.h"
#include "support/GameTest.h"

using NetworkBase = GameTest;

TEST_F(NetworkBase, AnAddressWithoutItsSecretsIsOneErrorAndStaysOff) {
    constexpr std::string_view needed[] = {"salt"};
    Data("settings/ServerAddresses.json", R"({ "Addresses": { "Social": "https://social.invalid/" } })");
    Secrets::Put("other", "x");
    EXPECT_EQ(ServerAddresses::Of(WebService::Content, needed), "");
    // Asked twice, yet reported once. Content has no address at all and adds no error of its own.
    EXPECT_EQ(ServerAddresses::Of(WebService::Social, needed), "");
    EXPECT_EQ(ServerAddresses::Of(WebService::Social, needed), "");
    EXPECT_TRUE(TookOneError("Social stays off"));
    Secrets::Put("salt", "x");
    // The failure is not remembered: with the secret there the address works, and its closing
    // slash is dropped.
    EXPECT_EQ(ServerAddresses::Of(WebService::Social, needed), "https://social.invalid");
}

TEST_F(NetworkBase, TheForumOpensInTheNetworksAppWhereThereIsOne) {
    struct Phone : TestDevice {
        std::vector<std::string> InstalledPackages() const override { return packages; }
        std::vector<std::string> packages{"other"};
    } phone;
    Device::SetCurrent(&phone);
    Data("settings/ServerConfig.json", R"({ "forumURL": "https://forum.invalid", "facebookGroupID": "12" })");
    ServerConfig::OpenForum();
    phone.packages = {"com.facebook.lite"};
    ServerConfig::OpenForum();
    EXPECT_THAT(phone.openedLinks, testing::ElementsAre("https://forum.invalid", "fblite://page/12"));
    EXPECT_EQ(ServerConfig::BannerURL(), "");
    // phone lives on this test's stack, so the fixture's device has to be current again before it
    // ends.
    Device::SetCurrent(&device);
}

TEST_F(NetworkBase, OnlyOnePlatformLimitsWhichAppsMayBeLookedFor) {
    Bundle* bundle = BundleManager::CurrentBundle();
    BundleDataApps* apps = ExBundleDataApps::Applications(bundle);
    ASSERT_TRUE(apps);
    EXPECT_TRUE(apps->CanCheckApp("a"));
    bundle->Platform = PlatformType::IOS;
    apps->RegisterRotatingApp("b");
    EXPECT_FALSE(apps->CanCheckApp("a"));
    EXPECT_TRUE(apps->CanCheckApp("b"));
}
