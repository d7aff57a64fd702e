/*
 * Tests the settings window, the issue report it sends, and the language button on its own. A
 * report leaves the game as a mail link, which the test device keeps in openedLinks; LastMail
 * takes the newest one apart with Python's URL parser, so the checks compare decoded text and not
 * the game's own encoding. The stored profile closes the report, and a farm that failed to load
 * has to be in it as well. Start loads the windows, and Open shows the settings for the tests that
 * tap their buttons.
 */
#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/CurrentBundle.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "state/profile/PlayerProfile.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"
#include "windows/settings/LanguageToggleButton.h"
#include "windows/settings/UISettingsInterface.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Settings : public PlayerTest {
protected:
    void Start() {
        StartPlayer(TestInterface::With(
            R"({ "use": "windows/Settings" }, { "use": "windows/DeviceInfo" }, { "use": "windows/Dialog" })"));
        TestInterface::Settle();
    }
    static void Open() {
        UISettingsInterface::Show();
        TestInterface::Settle();
    }
    struct Mail {
        std::string to, subject, body;
    };
    // As a mail program reads the link that was opened last.
    Mail LastMail() const {
        const Disk::Path file = Disk::SaveFolder() / "link";
        // Passing the link in a file keeps its length and special characters out of the shell
        // command.
        Disk::Write(file, device.openedLinks.back());
        // Strict parsing makes Python fail on a malformed field instead of skipping it. In a link
        // like mailto:a?subject=b the path is the address, a. json.dumps escapes everything beyond
        // ASCII, so Russian text gets through the pipe whatever its encoding.
        const std::string command =
            "python3 -c 'import json, sys; from urllib.parse import urlsplit, parse_qsl\n"
            "link = urlsplit(open(sys.argv[1]).read())\n"
            "print(json.dumps({**dict(parse_qsl(link.query, strict_parsing=True)), \"to\": link.path}))' " +
            file.string();
        FILE* answer = popen(command.c_str(), "r");
        std::string text;
        // c is an int because fgetc returns EOF outside the range of bytes; a char could mistake a
        // real byte for the end.
        for (int c; (c = fgetc(answer)) != EOF;) text += char(c);
        pclose(answer);
        const JsonObject read = JsonObject::FromJson(text);
        // The "?" sets an answer without an address field apart from an empty address, which is a
        // valid result when no help address is configured.
        return {read.Get("to", "?"), read.Get("subject", ""), read.Get("body", "")};
    }
};

// The comma clears allowed first and then yields the text to return.
std::string ForbidSaving(bool& allowed) { return allowed = false, "Lesson"; }

}

TEST_F(Settings, TheReportComesWholeWithTheStoredProfileAtItsEnd) {
    Start();
    Give("coins", 77);
    Me().Save();
    // These characters mean something in a link: & parts the fields, # ends the query, % starts an
    // escape and + can stand for a space. Left as they are, they would cut or change the body.
    const std::string text = "Овца & \"корова\" + 100% = 'мычит'?\nВторая строка #2";
    const std::string stored = Preferences::GetText("data_0");
    // The line ends are mixed, and the comparison below is exact, so \r\n and \n must both survive
    // the link.
    const std::string about = CurrentBundle::FullInfo() + "\nLevel: 1\r\nStatus: FreeCustomer\n\n" + stored;

    UISettingsInterface::MakeReport(text);
    Mail mail = LastMail();
    EXPECT_EQ(mail.to, "");
    EXPECT_EQ(mail.subject, "Issue report from " + Me().UserId());
    EXPECT_EQ(mail.body, text + "\n\n" + about);
    // LastMail would quietly turn a plus into a space, while mail programs may show it as a plus.
    // So spaces and pluses must both go as percent codes, which only the raw link can tell.
    EXPECT_THAT(device.openedLinks.back(), testing::Not(HasSubstr("+")));
    // The profile comes last, so cutting as many bytes from the end as were stored gives it back,
    // ready to be read like a save.
    const std::string sent = mail.body.substr(mail.body.size() - stored.size());
    EXPECT_EQ(PlayerProfile::FromStoredText(sent), Player::GetLastLoadedProfile());

    // Now saving is blocked and the player wrote nothing: the subject changes, and the list of
    // blockers takes the place of his text.
    Player::CanSave.Add<&ForbidSaving>();
    UISettingsInterface::MakeReport("");
    mail = LastMail();
    EXPECT_EQ(mail.subject, "Game data from " + Me().UserId());
    EXPECT_EQ(mail.body, Player::GetSaveBlockerList() + "\n" + about);
}

TEST_F(Settings, TheReportBringsTheFarmThatCouldNotBeRead) {
    Start();
    Restart();
    CloseGame();
    // Damaged while the game is closed, so that nothing it writes can replace the text before the
    // next start reads it.
    Preferences::SetText("data_0", "damaged");
    Preferences::Save();
    OpenGame();
    EXPECT_FALSE(TakeErrors().empty());
    UISettingsInterface::MakeReport("");
    EXPECT_THAT(LastMail().body, testing::EndsWith("\n\ndamaged")) << "It is still in its place";
    // Saving puts a new profile into data_0, so from here on the report must carry the damaged
    // text separately, under "Not loaded:".
    Me().Save();
    UISettingsInterface::MakeReport("");
    EXPECT_THAT(LastMail().body, testing::EndsWith("Not loaded:\ndamaged\n\n" + Preferences::GetText("data_0")));
}

TEST_F(Settings, WhatWasTypedIsSentAndTheSettingsComeBack) {
    Start();
    // Static, because the handler is a template argument and its lambda can't capture a local.
    static std::string message;
    Messages::OnMessageShowRequested.Add<[](const std::string& text, float) { message = text; }>();
    Open();
    TapWidget("Settings/report");
    TestInterface::Settle();
    WidgetAt<InputField>("Dialog/elements").SetText("The cow");
    // The field changes twice, as it does during typing; only the last text may be sent.
    WidgetAt<InputField>("Dialog/elements").SetText("The cow flies");
    EXPECT_EQ(TextOf("Dialog/buttons/Button"), Language::Get("continue"));
    TapWidget("Dialog/buttons/Button");
    TestInterface::Settle();
    EXPECT_THAT(LastMail().body, testing::StartsWith("The cow flies\n\n"));
    EXPECT_EQ(message, Language::Get("report_thanks"));
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UISettingsInterface"));

    TapWidget("Settings/device");
    TestInterface::Settle();
    EXPECT_EQ(TextOf("DeviceInfo/text"), CurrentBundle::FullInfo());
}

TEST_F(Settings, EveryButtonLeadsSomewhereOnceHoweverOftenTheyOpen) {
    Data(
        "settings/ServerConfig.json",
        R"({ "forumURL": "https://group.test", "privacyPolicyURL": "https://privacy.test", "helpEmail": "help@farm.test" })");
    Start();
    // If every opening added its handlers again, one tap after four openings would open the link
    // four times. The exact list below allows one each.
    for (int i = 0; i < 3; ++i) {
        Open();
        TapWidget("Settings/close");
        TestInterface::Settle();
    }
    Open();
    TapWidget("Settings/group");
    TapWidget("Settings/privacy");
    EXPECT_THAT(device.openedLinks, ElementsAre("https://group.test", "https://privacy.test"));
    UISettingsInterface::MakeReport("");
    EXPECT_EQ(LastMail().to, "help@farm.test");
    EXPECT_FALSE(FindWidget("Settings/login") || FindWidget("Settings/profiles")) << "there is no server";
}

TEST_F(Settings, WithoutAnAddressAPageIsNotOffered) {
    Start();
    Open();
    // No addresses are configured here. The report needs none: its link then has an empty
    // recipient.
    EXPECT_FALSE(FindWidget("Settings/group") || FindWidget("Settings/privacy"));
    EXPECT_TRUE(FindWidget("Settings/report"));
}

TEST_F(Settings, ALanguageButtonTellsItsCodeAndGrowsWhenChosen) {
    // The button is built alone, without the game; each "#name" points to the child of that name.
    auto& button = Build<LanguageToggleButton>(R"({ "name": "german", "button": {},
        "languageToggleButton": { "okImage": "#ok", "frameImage": "#frame", "flagImage": "#flag", "shadow": "#shadow",
                                  "activeText": "#active", "passiveText": "#passive", "myLanguage": "EN_US" },
        "children": [{ "name": "ok", "image": {} }, { "name": "frame", "image": {} }, { "name": "shadow", "image": {} },
                     { "name": "flag", "frame": { "size": 50 }, "image": {} },
                     { "name": "active", "text": {} }, { "name": "passive", "text": {} }] })");
    static std::vector<LanguageCode> pressed;
    button.OnPress.Add<[](LanguageCode code) { pressed.push_back(code); }>();
    button.GetComponent<Button>()->Click();
    EXPECT_THAT(pressed, ElementsAre(LanguageCode::EN_US));
    // Lists the active children in their order, then the flag's rounded width, so one string shows
    // both what is visible and how large the flag is.
    auto state = [&] {
        std::string shown;
        for (SceneObject* part : button.GetObject().Children())
            if (part->IsActive()) shown += part->Name() + " ";
        return shown + ToText(RoundTo(Frame::Of(*button.GetObject().FindChild("flag")).Size().x));
    };
    button.SetActive(true);
    // The flag grows by a fifth: 50 * 1.2 = 60.
    EXPECT_EQ(state(), "ok shadow flag active 60");
    EXPECT_EQ(button.GetObject().FindChild("active")->GetComponent<Text>()->GetText(), "En_us");
    button.SetActive(false);
    // Back to exactly 50, so that choosing again and again can't make the flag creep up in size.
    EXPECT_EQ(state(), "frame flag passive 50");
}
