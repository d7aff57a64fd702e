/*
 * Checks the text settings: palette defaults, allowed font sizes, fonts replaced by language, and
 * letters prepared ahead of use. Looks are read back as font, size and spacing. Whether letters
 * are ready can't be seen that way, so it is measured by how little their first drawing allocates.
 * The swap fixture writes its settings in the constructor, before a swapper is built.
 */
#include "core/language/Language.h"
#include "engine/draw/Font.h"
#include "engine/ui/Text.h"
#include "support/GameTest.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui/fonts/FontPrecache.h"
#include "ui/fonts/FontSizeSettings.h"
#include "ui/fonts/LanguageFontSwapper.h"

namespace {

struct FontsTest : GameTest {
    static std::string LookOf(const SceneObject& object, std::string_view child) {
        const Text& text = *object.FindChild(child)->GetComponent<Text>();
        return Format("{0} {1} {2}", text.GetFont().Name(), text.FontSize(), text.LineSpacing());
    }
};

TEST_F(FontsTest, WithoutAPaletteTheDefaultColoursServe) {
    HideData("settings");
    EXPECT_EQ(FontColorSettings::BadColor(), *Color::FromText("#ff2f2f"));
}

TEST_F(FontsTest, SizesSnapToTheNearestAllowedOne) {
    auto& sizes =
        Build<FontSizeSettings>(R"({"fontSizeSettings": {"Settings": [{"Font": "bold", "AllowedSizes": [20, 30]}]}})");
    // A second settings object that is switched off must not displace the first as the instance.
    Build(R"({"fontSizeSettings": {}})").SetActive(false);
    ASSERT_EQ(FontSizeSettings::Instance(), &sizes);
    // For bold, 25 is equally far from 20 and 30 and goes down, while 26 is nearer to 30. Black
    // has no entry, so its 26 stays.
    for (auto [font, from, to] : {std::tuple("bold", 25, 20), {"bold", 26, 30}, {"black", 26, 26}}) {
        auto& text = Build<Text>(Format(R"({"text": {"font": "{0}", "size": {1} } })", font, from));
        sizes.Normalize(text);
        EXPECT_EQ(text.FontSize(), to);
    }
}

TEST_F(FontsTest, LettersAreReadyBeforeATextFirstShowsThem) {
    OpenWindow({1600, 900});
    auto& cache = *BuildUi(R"({"fontPrecache": {}, "children": [
        {"name": "title", "text": {"size": 40, "outline": 2}}, {"text": {}}, {"text": {}, "active": false}]})")
                       .GetComponent<FontPrecache>();
    // Two entries, one of them with two references, account for three texts, so the inactive one
    // is collected too.
    ASSERT_EQ(cache.FontsUsed().size(), 2u);
    EXPECT_EQ(cache.FontsUsed()[0].References.size(), 2u);

    Frames(45, 0.5);
    Frames(125);
    auto& title = WidgetAt<Text>("title");
    auto show = [&](std::string_view text) { title.SetText(text), title.GetGeometry(); };
    // Twelve letters are laid out first, so that the four new ones need no larger geometry and the
    // count reflects the letters themselves.
    show("aaaaaaaaaaaa");
    // Only their places are new: drawing eight letters allocates more.
    EXPECT_LT(AllocationsIn([&] { show("Zq9/"); }), 8u);
}

struct FontSwapTest : FontsTest {
    FontSwapTest() {
        // The swap from bold to bold must be passed over: the text a goes from 17 to 17 * 1.25 =
        // 21.25, stored as 21, and not to 17 * 3 = 51.
        Data("settings/LanguageFontSwapperSettings.json", R"({"swappers": [{"Code": "RU", "Swaps": [
            {"Source": "bold", "Target": "bold", "fontResize": 3},
            {"Source": "bold", "Target": "black", "fontResize": 1.25},
            {"Source": "black", "Target": "bold", "spacingResize": 2}]}]})");
    }
    SceneObject& Texts() {
        return Build(R"({"languageFontSwapper": {}, "children": [
            {"name": "a", "text": {"size": 17}}, {"name": "b", "text": {"font": "black"}},
            {"name": "spared", "text": {}, "languageFontSwapperException": {}}]})");
    }
};

TEST_F(FontSwapTest, LettersAreReadyInTheFontsOfTheLanguage) {
    OpenWindow({1600, 900});
    // The language is set before the tree is built, and title stays hidden while letters are
    // prepared, so they must be made for the font it is swapped to, not the one it was authored
    // with.
    Language::SwitchLanguage(LanguageCode::RU);
    SceneObject& root = BuildUi(R"({"fontPrecache": {}, "languageFontSwapper": {}, "children": [
        {"name": "hidden", "active": false, "children": [{"name": "title", "text": {"size": 40, "outline": 2}}]}]})");
    Frames(45, 0.5);
    Frames(125);
    root.FindChild("hidden")->SetActive(true);
    auto& title = WidgetAt<Text>("title");
    auto show = [&](std::string_view text) { title.SetText(text), title.GetGeometry(); };
    show("фффффффф");
    EXPECT_LT(AllocationsIn([&] { show("Жщq9"); }), 8u);
}

TEST_F(FontSwapTest, SwapsAlwaysStartFromTheRecordedLook) {
    SceneObject& texts = Texts();
    Language::SwitchLanguage(LanguageCode::RU);
    // Waking applies the swaps again. Starting from the current look, b would turn from bold back
    // to black; from the recorded one it stays bold. The copy is taken from a swapped tree and
    // needs the same record.
    texts.SetActive(false);
    texts.SetActive(true);
    SceneObject& copy = Instantiate(texts);
    for (SceneObject* tree : {&texts, &copy}) {
        EXPECT_EQ(LookOf(*tree, "a"), "black 21 1");
        EXPECT_EQ(LookOf(*tree, "b"), "bold 24 2");
        EXPECT_EQ(LookOf(*tree, "spared"), "bold 24 1");
    }

    // One target is now destroyed, and the others must still be restored. The copy is inactive
    // during the switch and catches up on waking.
    DestroyNow(texts.FindChild("b"));
    copy.SetActive(false);
    Language::SwitchLanguage(LanguageCode::EN);
    EXPECT_EQ(LookOf(texts, "a"), "bold 17 1");
    copy.SetActive(true);
    EXPECT_EQ(LookOf(copy, "b"), "black 24 1");
}

TEST_F(FontSwapTest, TargetsThatJoinLaterAreRecordedToo) {
    SceneObject& texts = Texts();
    auto& swapper = *texts.GetComponent<LanguageFontSwapper>();
    swapper.ChangedLanguage(LanguageCode::RU);
    auto targets = swapper.TargetTexts();
    targets.push_back(texts.FindChild("spared")->GetComponent<Text>());
    swapper.SetTargetTexts(targets);
    // The language is the same as before, yet the call must reach the new target: 24 * 1.25 = 30.
    // Its bold 24 has to be recorded first, or EN could not bring it back.
    swapper.ChangedLanguage(LanguageCode::RU);
    EXPECT_EQ(LookOf(texts, "spared"), "black 30 1");
    swapper.ChangedLanguage(LanguageCode::EN);
    EXPECT_EQ(LookOf(texts, "spared"), "bold 24 1");
    EXPECT_EQ(LookOf(texts, "a"), "bold 17 1");
}

}
