/*
 * Covers what the build and the device tell the game: its bundle and store, the report of facts,
 * other installed applications and the state of folders. Settings are replaced through Data, and a
 * substitute Device records launches and opened links. Small handlers hook into the events by
 * which other code can alter the platform or extend the report.
 */
#include "core/platform/BundleManager.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/ExternalAppTools.h"
#include "core/platform/Files.h"
#include "core/platform/NativeTools.h"
#include "engine/object/Fields.h"
#include "support/GameTest.h"

using Platform = GameTest;
using testing::AllOf;
using testing::ElementsAre;

class StoreKey : public BundleData {
    OBJECT(StoreKey, BundleData)
public:
    std::string key;
};
FIELDS(StoreKey, key)

static void SwapStore(PlatformType& platform) {
    // Run a second time, this would turn BAZAAR into NONE, so a repeated event would show in the
    // result.
    platform = platform == PlatformType::AMAZON ? PlatformType::BAZAAR : PlatformType::NONE;
}

TEST_F(Platform, TheBuildFindsItsBundleAndSettlesItsStoreOnce) {
    Data("settings/BuildSettings.json", R"({ "Identifier": "b" })");
    // Bundle b is picked by the Identifier above. Its first Data entry is empty, and the search
    // for a StoreKey has to get past it.
    Data("settings/BundleManager.json", R"({ "Bundles": [
        { "BundleName": "a", "Data": [ { "is": "StoreKey", "key": "of a" } ] },
        { "BundleName": "b", "Platform": "AMAZON", "Data": [ {}, { "is": "StoreKey", "key": "of b" } ] } ] })");
    StoreKey* part = BundleManager::GetData<StoreKey>();
    EXPECT_EQ(part->key, "of b");
    EXPECT_EQ(part->Owner(), BundleManager::CurrentBundle());

    CurrentBundle::ModifyPlatform.Add<&SwapStore>();
    EXPECT_EQ(CurrentBundle::Platform(), PlatformType::BAZAAR);
    // Asked again on purpose: the modified platform is kept and the handler does not run twice.
    EXPECT_EQ(CurrentBundle::Platform(), PlatformType::BAZAAR);
}

static void AppendLevel(std::string& info) { info += "Level: 3\n"; }

TEST_F(Platform, TheReportListsFactsAndThenWhatOthersAdd) {
    HideData("settings");
    StartEngine();
    CurrentBundle::InfoCollector.Add<&AppendLevel>();
    // The order matters to the check: device facts lead, and what subscribers append comes after
    // the game's own last line.
    EXPECT_THAT(CurrentBundle::FullInfo(),
                AllOf(testing::StartsWith("Device model: Test\nDevice name: n/a\n"),
                      testing::HasSubstr("Platform: ANDROID\n"), testing::EndsWith("Game language: EN\nLevel: 3\n")));
}

TEST_F(Platform, AnApplicationIsLaunchedOrElseItsLinkOpened) {
    struct Phone : TestDevice {
        std::vector<std::string> InstalledPackages() const override { return packages; }
        void LaunchPackage(std::string_view package) override {
            if (package == "broken") throw std::runtime_error("no activity");
            launched.emplace_back(package);
        }
        std::vector<std::string> packages{"farm", "broken"}, launched;
    } phone;
    Device::SetCurrent(&phone);
    // "farm" is launched. "Farm" differs in case and so counts as not installed, and "broken" is
    // installed but throws; both end with their link opened, the latter also with a logged error.
    for (std::string package : {"farm", "Farm", "broken"}) ExternalAppTools::OpenAppOrLink(package, "store:" + package);
    EXPECT_THAT(phone.launched, ElementsAre("farm"));
    EXPECT_THAT(phone.openedLinks, ElementsAre("store:Farm", "store:broken"));
    EXPECT_TRUE(TookOneError("ExternalAppTools: {broken} Launch error! no activity"));

    phone.packages.push_back("town");
    // The list of packages was remembered from the earlier calls, so the new one is seen only
    // after Finalize discards it.
    EXPECT_FALSE(ExternalAppTools::CheckPackageAppIsPresent("town"));
    ExternalAppTools::CheckPackageAppIsPresentFinalize();
    EXPECT_TRUE(ExternalAppTools::CheckPackageAppIsPresent("town"));
    // phone is local to this test, so the device pointer must not go on pointing to it.
    Device::SetCurrent(&device);
}

TEST_F(Platform, AFolderThatIsStillToBeMadeCountsAsTheOneAboveIt) {
    std::filesystem::path file = NativeTools::GetExternalSavePath("profile.zip");
    // The folder does not exist before the write below, so the answer has to come from the nearest
    // one above it.
    EXPECT_TRUE(Files::HasWritePermission(file.parent_path()));
    EXPECT_TRUE(Files::EnoughFreeSpace(1, file.parent_path()));
    EXPECT_FALSE(Files::EnoughFreeSpace(UINT64_MAX, file.parent_path()));
    ASSERT_TRUE(Disk::Write(file, "bytes"));
    // Here the path leads through a regular file, under which no folder can be made.
    EXPECT_FALSE(Files::HasWritePermission(file / "below"));
}
