/*
 * Checks that choosing a language in the window turns the game at once and lasts, and that a
 * language's name is drawn in its own letters. The fixture starts a game with the window and opens
 * it; Shown and LettersOf then turn options and fonts into plain strings to compare. The current
 * language is shared state, which texts follow whether a tap or SwitchLanguage changed it.
 */
#include "core/language/Language.h"
#include "engine/draw/Font.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "support/GameTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "windows/settings/UILanguageSelect.h"
#include "windows/settings/UILanguageSelectButton.h"

namespace {

class LanguageWindow : public GameTest {
protected:
    void Start(std::string_view languages = "", std::string_view more = "{}") {
        const std::string names =
            languages.empty() ? "" : Format(R"(, "uILanguageSelect": { "LanguageNames": [{0}] })", languages);
        StartGame(TestInterface::Scene(Format(R"({ "use": "windows/Language"{0} }, {1})", names, more)));
        Open();
    }
    static void Open() {
        GUIManager::OpenWindow<UILanguageSelect>();
        TestInterface::Settle();
    }
    // Each language's name, with a star at that which is marked.
    static std::vector<std::string> Shown() {
        std::vector<std::string> shown;
        for (auto* option : WidgetAt("Language/options").GetComponentsBelow<UILanguageSelectButton>())
            shown.push_back(option->GetObject().GetComponentBelow<Text>()->GetText() + (option->isActive() ? "*" : ""));
        return shown;
    }
    static std::string LettersOf(std::string_view path) {
        const Text& text = WidgetAt<Text>(path);
        return Format("{0} {1} {2}", text.GetFont().Name(), text.FontSize(), text.LineSpacing());
    }
};

}

TEST_F(LanguageWindow, ATapTurnsTheGameAtOnceAndForGood) {
    Start();
    EXPECT_EQ(Shown(), (std::vector<std::string>{"English*", "Русский"}));
    TapWidget("options/Option:2");
    EXPECT_EQ(Shown(), (std::vector<std::string>{"English", "Русский*"}));
    EXPECT_EQ(TextOf("Language/title"), "Язык");

    TapWidget("Language/close");
    TestInterface::Settle();
    // Opening the window again must not add the options a second time.
    Open();
    EXPECT_EQ(Shown().size(), 2u);
    // Saving, reloading and initialising anew stand for a restart: the choice has to come back
    // from the preferences.
    Preferences::Save();
    Preferences::Reload();
    Language::Init();
    EXPECT_EQ(Language::CurrentLanguage(), LanguageCode::RU);
}

TEST_F(LanguageWindow, EachNameHasTheLettersOfItsOwnLanguage) {
    // The first swap that fits the source font wins, and its result isn't swapped again: black
    // turns to bold, neither to a tripled black nor back to black. A resize of 0 keeps the size,
    // as the English 34 shows.
    Data("settings/LanguageFontSwapperSettings.json", R"({ "swappers": [{ "Code": "RU", "Swaps": [
        { "Source": "black", "Target": "bold", "fontResize": 0.76, "spacingResize": 2 },
        { "Source": "black", "Target": "black", "fontResize": 3 }, { "Source": "bold", "Target": "black" } ] },
        { "Code": "EN", "Swaps": [{ "Source": "black", "Target": "bold", "fontResize": 0, "spacingResize": 3 }] }] })");
    Start();
    EXPECT_EQ(LettersOf("options/Option:1"), "bold 34 3");
    // 34 times 0.76 is 25.84, which is cut to 25.
    EXPECT_EQ(LettersOf("options/Option:2"), "bold 25 2");
    const LanguageInfo english{LanguageCode::EN, "English"}, russian{LanguageCode::RU, "Русский"};
    auto& button = WidgetAt<UILanguageSelectButton>("options/Option:2");
    // Repeated Init calls and the switch have to start from the original letters; shrinking the 25
    // once more would give about 19.
    for (const LanguageInfo* info : {&russian, &english, &russian}) button.Init(info);
    Language::SwitchLanguage(LanguageCode::RU);
    EXPECT_EQ(LettersOf("options/Option:2"), "bold 25 2");
}

TEST_F(LanguageWindow, ElsewhereAButtonNamesTheCurrentLanguage) {
    // Text and button sit on one object outside the window, and no language is handed to it: the
    // flag makes it follow the current one.
    Start("", R"({ "name": "current", "text": {}, "button": {},
        "parts": [{ "is": "UILanguageSelectButton", "Text": "#current", "Button": "#current", "ShowAsCurrentLanguage": true }] })");
    EXPECT_EQ(TextOf("current"), "English");
    Language::SwitchLanguage(LanguageCode::RU);
    EXPECT_EQ(TextOf("current"), "Русский");
}
