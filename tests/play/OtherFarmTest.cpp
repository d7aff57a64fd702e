/*
 * A farm from elsewhere is offered to a player who already has one, and the dialogs are answered
 * in different ways. The other farm comes either from a save on the test server or from a transfer
 * file on the device. Level 3 against level 9 tells which farm is loaded, and a restart with
 * LeaveFor tells which one was really kept. LaunchWithCloudSave has to come before LogIn, because
 * the login expects the offer of the stored save.
 */
#include "core/platform/BuildSettings.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "engine/scene/FrameLoop.h"
#include "engine/ui/Text.h"
#include "online/legacy/ProfileLoader.h"
#include "play/PlayTest.h"
#include "services/bank/BankBundles.h"
#include "state/player/Player.h"
#include "state/profile/PlayerProfile.h"
#include "support/TestCloud.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"

using testing::HasSubstr;
using testing::Not;

namespace {

class OtherFarm : public PlayTest {
protected:
    // Level 9 on the server, level 3 on the device.
    void LaunchWithCloudSave() {
        Launch(3);
        Player::Current()->Save();
        // The server's copy differs from the device's in its level alone. It is stored under the
        // same id that LogIn sets later.
        ProfileDictionary higher = Player::GetLastLoadedProfile();
        higher["lvl"] = "9";
        TestCloud::Put(server, "ann", higher, 9);
        LeaveFor(600);
    }
    void LogIn() {
        Player::Current()->SetSocialId("ann");
        ProfileLoader::Instance()->ReturnProfileInfo(true);
        EXPECT_THAT(AwaitDialog(), HasSubstr("Level 9"));
        server.Take();
    }
    // Its message.
    static std::string AwaitDialog() {
        // The exception ends the test at once, as no later press could work without a dialog.
        if (!RunUntil([] { return FindWidget("Dialog/elements"); }, 20)) throw std::runtime_error("No dialog comes");
        TestInterface::Settle();
        return TextOf("Dialog/elements");
    }
    static void Press(std::string_view label) {
        // Each press also checks that the message is free of this marker. The label has to match
        // exactly, and hidden buttons are passed over.
        EXPECT_THAT(AwaitDialog(), Not(HasSubstr("#!#")));
        for (SceneObject* button : WidgetAt("Dialog/buttons").Children())
            if (Text* text = button->IsActive() ? button->GetComponentBelow<Text>() : nullptr)
                if (text->GetText() == label) return TapWidget(*button), RunFor(1);
        throw std::runtime_error(Format("There is no button {0}", label));
    }

    TestServer server;
};

}

TEST_F(OtherFarm, TheCloudSaveReplacesTheDevicesOnlyWhenHeSaysSo) {
    LaunchWithCloudSave();
    LogIn();
    Press("Preview");
    Press("Look on");
    EXPECT_EQ(Level(), 9);
    // Ten minutes in the background during the preview must bring the dialog back and upload
    // nothing.
    FrameLoop::Pause(true);
    Skip(600);
    FrameLoop::Pause(false);
    AwaitDialog();
    EXPECT_EQ(TestCloud::TakeUploads(server), 0);
    Press("Go back");
    EXPECT_EQ(Level(), 3);
    // The restart loads the farm from its save, so level 3 here isn't just what was left in
    // memory.
    LeaveFor(600);
    EXPECT_EQ(Level(), 3);

    LogIn();
    Press("Preview");
    AwaitDialog();
    EXPECT_EQ(TestCloud::TakeUploads(server), 0);
    // Quitting in the middle of a preview, without an answer, counts as keeping the own farm.
    LeaveFor(600);
    EXPECT_EQ(Level(), 3);

    LogIn();
    Press("Preview");
    Press("Keep this farm");
    LeaveFor(600);
    EXPECT_EQ(Level(), 9);
}

TEST_F(OtherFarm, APurchaseDuringAPreviewGoesToTheFarmThatHeKeeps) {
    LaunchWithCloudSave();
    const double gems = Count("gems");
    LogIn();
    Press("Preview");
    Press("Look on");
    // The gems are bought while the level 9 farm is on view, yet they are expected on top of what
    // the level 3 farm had.
    Play("buy gems_handful\n tap TestStore/buy");
    Press("Go back");
    LeaveFor(600);
    EXPECT_EQ(Level(), 3);
    EXPECT_EQ(Count("gems"), gems + BankBundles::getByTag("gems_handful")->Amount());
}

TEST_F(OtherFarm, AServerThatDiesAfterItsOfferLeavesHimHisFarm) {
    LaunchWithCloudSave();
    LogIn();
    // The server ends after the offer has been shown, so it is the loading of the preview that
    // fails.
    server.Kill();
    Press("Preview");
    EXPECT_THAT(AwaitDialog(), HasSubstr("didn’t load"));
    Press("OK");
    EXPECT_EQ(Level(), 3);
    // Saving must work again after the failed preview.
    EXPECT_TRUE(Player::Current()->Save());
}

TEST_F(OtherFarm, ANewEditionTakesOverTheFarmThatTheOldOneExports) {
    Launch(6);
    const double coins = Count("coins") + 7;
    // This is a reference, so the assignment further down changes the identifier in the settings
    // themselves.
    std::string& edition = BuildSettings::Instance()->Identifier;
    server.Tell("editions", {{edition, JsonObject{{"to", "com.example.next"}, {"store", "https://store.invalid/2"}}}});
    LeaveFor(60);
    Play("give coins 7");
    Press("Download");
    EXPECT_THAT(device.openedLinks, testing::ElementsAre("https://store.invalid/2"));
    const Disk::Path file = NativeTools::GetExternalSavePath("com.example.next_transfer.temp");
    ASSERT_TRUE(exists(file));

    // Without a save and under the new identifier, the next start is like that of a fresh
    // installation. Level 1 below confirms that nothing is taken over before he agrees.
    Player::DeleteFull();
    edition = "com.example.next";
    LeaveFor(60);
    EXPECT_EQ(Level(), 1);
    Press("Load");
    Press("Keep this farm");
    // The file is gone once the farm is kept, so the next start has to find level 6 in the game's
    // own save.
    EXPECT_FALSE(exists(file));
    LeaveFor(60);
    EXPECT_EQ(Level(), 6);
    EXPECT_EQ(Count("coins"), coins);
    EXPECT_TRUE(TestInterface::OpenWindows().empty());
}

TEST_F(OtherFarm, TheFarmOfAnOldEditionIsOfferedBeforeTheFirstLesson) {
    TestLessons::arePlayed = true;
    Launch();
    const Disk::Path file = NativeTools::GetExternalSavePath(CurrentBundle::Identifier() + "_transfer.temp");
    Disk::Write(file, PlayerProfile::ToStoredText({{"lvl", "9"}}));
    LeaveFor(60);
    EXPECT_EQ(Player::GetSaveBlockerList(), "");
    AwaitDialog();
    // Closing the dialog is no answer, so the file stays for another time. Saving is blocked from
    // then on, which it wasn't while the offer was open.
    Play("tap Dialog/close");
    EXPECT_TRUE(exists(file));
    EXPECT_TRUE(RunUntil([] { return !Player::GetSaveBlockerList().empty(); }));
}
