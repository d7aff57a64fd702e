/*
 * Damages the stored profile of a running game, loads it again and follows the player through the
 * consequences. A notice stays on the main display, a purchase opens no payment, and two dialogs
 * lead to a new game at level 1.
 */
#include "engine/system/Disk.h"
#include "engine/system/Preferences.h"
#include "play/PlayTest.h"
#include "state/player/Player.h"
#include "state/profile/PlayerProfile.h"

using FailedLoad = PlayTest;

TEST_F(FailedLoad, IsToldAsLongAsNothingIsSavedAndEndsWithANewGame) {
    Launch(5);
    EXPECT_FALSE(FindWidget("MainDisplay/failedLoad"));
    ProfileDictionary damaged = Player::GetLastLoadedProfile();
    // A lone brace is no complete object, so this entry gives the load something to fail on.
    damaged["it"] = "{";
    Preferences::SetText("data_0", PlayerProfile::ToStoredText(damaged));
    Preferences::Save();
    Player::Current()->Load();
    ASSERT_TRUE(RunUntil([] { return FindWidget("MainDisplay/failedLoad"); }));
    EXPECT_FALSE(TakeErrors().empty());

    Play("wait 1\n buy gems_pouch\n wait 0.5");
    EXPECT_FALSE(FindWidget("TestStore/buy")) << "He would pay, and get nothing";

    Play("tap MainDisplay/failedLoad\n wait 1\n tap Dialog/buttons/BlueButton\n wait 1\n"
         "tap Dialog/buttons/RedButton\n wait 3");
    EXPECT_TRUE(Player::Current()->Loaded());
    EXPECT_EQ(Level(), 1);
    EXPECT_FALSE(FindWidget("MainDisplay/failedLoad"));
    EXPECT_TRUE(exists(Disk::SaveFolder() / "preferences/data_0.unread"));
}
