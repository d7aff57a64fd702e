/*
 * Changes sound, music, frame rate and language in the settings window and checks that each acts
 * at once and survives leaving. Choices reads the values from the running systems, and the widgets
 * are checked apart from them, so the window and its effect can't drift apart unnoticed.
 */
#include "camera/sound/SoundManager.h"
#include "core/language/Language.h"
#include "engine/system/Clock.h"
#include "play/PlayTest.h"
#include "support/TestInterface.h"

namespace {

using SettingsPlay = PlayTest;

// All four in one line, such as "True True 60 EN", so that one comparison also shows that the
// others have not changed.
std::string Choices() {
    return Format("{0} {1} {2} {3}", SoundManager::Sfx(), SoundManager::Music(), Clock::TargetFrameRate(),
                  Language::CurrentLanguage());
}

}

TEST_F(SettingsPlay, EachChoiceActsAtOnceAndOutlastsARestart) {
    Launch(8);
    Play("tap MainDisplay/settings\nwait 1");
    EXPECT_EQ(Choices(), "True True 60 EN");
    Play("tap Settings/sound\ntap Settings/music\ntap frameRate/low");
    EXPECT_EQ(Choices(), "False False 30 EN");
    EXPECT_TRUE(FindWidget("frameRate/low/tick") && !FindWidget("frameRate/auto/tick"));
    EXPECT_TRUE(FindWidget("Settings/sound/off") && !FindWidget("Settings/sound/on"));
    Play("tap language/current\nwait 1\ntap options/Option:2\ntap Language/back\nwait 1\ntap Settings/close\nwait 1");
    EXPECT_EQ(Choices(), "False False 30 RU");

    // Checked before the window is opened again: the saved choices must act without it.
    LeaveFor(60);
    EXPECT_EQ(Choices(), "False False 30 RU");
    Play("tap MainDisplay/settings\nwait 1");
    EXPECT_TRUE(FindWidget("frameRate/low/tick") && FindWidget("Settings/sound/off"));
    Play("tap Settings/sound\ntap Settings/music\ntap frameRate/auto");
    EXPECT_EQ(Choices(), "True True 60 RU");
    EXPECT_TRUE(FindWidget("russian/ok") && FindWidget("english/frame"));
    Play("tap language/english");
    EXPECT_EQ(Choices(), "True True 60 EN");
    EXPECT_TRUE(FindWidget("english/ok") && FindWidget("russian/frame"));
}
