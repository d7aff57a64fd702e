/*
 * Checks how a language is chosen, how texts are looked up and filled in, who hears of a switch,
 * and how times are worded. The fixture lays a few English and Russian texts over the game's data
 * before a test sets the language going. Tests then change the stored choice, the device's
 * language or the current one and compare the resulting texts.
 */
#include "core/language/ExLocalization.h"
#include "core/language/LanguageReciever.h"
#include "core/language/StringLocale.h"
#include "engine/system/Preferences.h"
#include "support/GameTest.h"

using enum LanguageCode;

class Languages : public GameTest {
protected:
    Languages() {
        // The capitals in this key are deliberate: lookups below spell it differently and must
        // still find it.
        Data("languages/en/test.json", R"({ "Test_Gift": "{0} gives {1} and {2}", "test_hedgehog": "hedgehog" })");
        Data("languages/ru/test.json", R"({ "test_hedgehog": "ёж" })");
    }
};

TEST_F(Languages, TheStoredChoiceComesFirstThenTheDeviceThenTheDefault) {
    Data("settings/LocalizationSettings.json", R"({ "DefaultLanguage": "RU" })");
    struct Case {
        const char *stored, *ofDevice;
        LanguageCode chosen;
    };
    // A stored choice that cannot be used, such as JA, falls through to the device, and an
    // unusable device language falls through to the default RU. The region in en_US does not
    // matter.
    for (Case c :
         {Case{"RU", "en", RU}, {"", "en_US", EN}, {"JA", "en", EN}, {"nonsense", "ja_JP", RU}, {"", "", RU}}) {
        Preferences::SetText("Language", c.stored);
        device.facts.language = c.ofDevice;
        Language::Init();
        EXPECT_EQ(Language::CurrentLanguage(), c.chosen) << c.stored << ", " << c.ofDevice;
    }
}

TEST_F(Languages, TextsTakeValuesInOnePassAndMissingOnesShow) {
    StartEngine();
    // The inserted "{1}" is not filled in again, and {2} stays visible because no value was given
    // for it.
    EXPECT_EQ(Language::Get("TEST_gift", "{1}", 2.5), "{1} gives 2.5 and {2}");
    EXPECT_EQ(StringLocale("test_gift").Get(StringLocale("test_hedgehog"), 1, 2), "hedgehog gives 1 and 2");
    EXPECT_EQ(Language::Get("No_Such", 1, "b"), "#!#no_such#!#, 1, b");
    EXPECT_EQ(ExLocalization::CapitalLocalize(""), "");
}

TEST_F(Languages, ASwitchIsStoredAndToldToActiveReceiversFirst) {
    struct Listener : LanguageReciever {
        void ChangedLanguage(LanguageCode) override { heard += ExLocalization::CapitalLocalize("test_hedgehog"); }
        void OnAllTold(LanguageCode code) { heard += ToText(code); }
        std::string heard;
    };
    auto &shown = Build("{}").AddComponent<Listener>(), &hidden = Build("{}").AddComponent<Listener>();
    hidden.GetObject().SetActive(false);
    LanguageReciever::OnLanguageChanged.Add<&Listener::OnAllTold>(&shown);

    EXPECT_TRUE(Language::SwitchLanguage(RU));
    EXPECT_EQ(Preferences::GetText("Language"), "RU");
    // Asking for JA returns false but still leads to a switch, to EN, which is stored and told
    // like the first one.
    EXPECT_FALSE(Language::SwitchLanguage(JA));
    EXPECT_EQ(Preferences::GetText("Language"), "EN");
    // For each switch the receiver's own method runs before the event, so the word in the new
    // language precedes its code.
    EXPECT_EQ(shown.heard, "ЁжRUHedgehogEN");
    EXPECT_EQ(hidden.heard, "");
}

TEST_F(Languages, DurationsUseTwoUnitsAndThePluralForms) {
    Language::SwitchLanguage(RU);
    constexpr double hour = 3600, day = 24 * hour;
    // A second unit of zero is dropped: an hour and 59 seconds is just 1 час, and a day and 59
    // minutes just 1 день. The Russian form follows the last digits, 22 дня but 112 дней.
    const std::pair<double, const char*> cases[] = {
        {-5, "0 с"},
        {59.9, "59 с"},
        {120, "2 мин"},
        {61, "1 мин 1 с"},
        {hour + 59, "1 час"},
        {2 * hour + 61, "2 ч 1 мин"},
        {11 * hour, "11 часов"},
        {day + 59 * 60, "1 день"},
        {22 * day + 21 * hour, "22 дня 21 час"},
        {112 * day + 4 * hour, "112 дней 4 часа"},
        {30 * day, "30 дней"},
    };
    for (auto [seconds, text] : cases) EXPECT_EQ(Language::SecToTime(seconds), text);
}

TEST_F(Languages, HoursAreWrittenAsTheLanguageHasThem) {
    StartEngine();
    // Hours outside the day are clamped: -1 counts as 0 and 30 as 23.
    for (auto [hour, text] : {std::pair{-1, "12 am"}, {11, "11 am"}, {12, "12 pm"}, {30, "11 pm"}})
        EXPECT_EQ(Language::HourToString(hour), text);
    Language::SwitchLanguage(RU);
    EXPECT_EQ(Language::HourToString(17), "17:00");
}
