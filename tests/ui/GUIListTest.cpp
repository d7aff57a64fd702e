/*
 * Checks how a GUIList makes, hides and reuses its entries, and how icons, tabs and toggles
 * behave, in particular when an entry is used again. ListOf writes the entry template and then
 * builds a row that makes entries from it on demand. Clear hides entries rather than destroying
 * them, so a later lookup gets the same object back and its leftover state matters. Requested
 * sounds are gathered in one global list.
 */
#include "ui/lists/GUIList.h"

#include "engine/anim/Animator.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/effects/AudioController.h"
#include "support/GameTest.h"
#include "ui/lists/IconPrefab.h"
#include "ui/lists/SpriteToggle.h"
#include "ui/lists/TabItem.h"

namespace {

// Hear is a free function and needs a global to write to. The fixture's constructor empties it, or
// sounds of one test would count in the next.
std::vector<std::string> sounds;
void Hear(std::string_view sound, float) { sounds.emplace_back(sound); }

struct GUIListTest : GameTest {
    GUIListTest() {
        sounds.clear();
        AudioController::OnAudioRequested2D.AddOnce<&Hear>();
    }
    GUIList& ListOf(std::string_view entry) {
        Data("templates/Entry.json", std::string(entry));
        return *BuildUi(R"({"use": "widgets/TileRow", "set": {"GUIList.entryTemplate": "Entry"}})")
                    .GetComponent<GUIList>();
    }
    GUIList& Tiles() { return ListOf(R"({"use": "widgets/IconTile", "iconPrefab": {"SoundOnAppear": "pop"}})"); }
    // A letter an entry: capital when shown, "i" when initialised.
    static std::string States(const GUIList& list) {
        std::string states;
        for (const GUIItem* entry : list.Entries())
            states += (entry->GetObject().IsActive() ? "OI" : "oi")[entry->IsInitialized()];
        return states;
    }
};

TEST_F(GUIListTest, ClearKeepsTheFirstEntriesAndHidesTheRest) {
    GUIList& list = Tiles();
    list.Clear(4, true);
    for (GUIItem& entry : list) entry.Init();
    // Entries hidden here lose their initialised mark, the kept one does not. The later call for 9
    // with false shows the four that exist without making more.
    list.Clear(1, true);
    EXPECT_EQ(States(list), "Iooo");
    list.Clear(9, false);
    EXPECT_EQ(States(list), "IOOO");

    list[0]->GetObject().SetActive(false);
    list[1]->GetObject().SetActive(false);
    list.GetObject().SetActive(false);
    // Count goes by each entry's own active flag, so hiding the list itself changes nothing. The
    // walk reaches further: entry 0 was still initialised when it was hidden and is visited, while
    // entry 1 had lost its mark in Clear(1) and is skipped.
    EXPECT_EQ(list.Count(), 2);
    std::vector<GUIItem*> walked;
    for (GUIItem& entry : list) walked.push_back(&entry);
    EXPECT_EQ(walked, (std::vector{list[0], list[2], list[3]}));
}

TEST_F(GUIListTest, LookUpsReuseEntriesAndRewriteTheirIndex) {
    GUIList& list = Tiles();
    list.Clear(2, true);
    EXPECT_EQ(list.GetItem(2, false), nullptr);
    EXPECT_EQ(list.GetItem(nullptr, false), nullptr);
    // Asking for 5 with two entries present adds one entry, not four; the requested number is
    // written into it although its place is 2.
    GUIItem* third = list.GetItem(5);
    EXPECT_EQ(third->index, 5);
    EXPECT_EQ(States(list), "OOO");

    list.Clear(2);
    // Without arguments a hidden entry is taken and its index rewritten, here from 5 to 0. The
    // predicate further down likewise shows its match and leaves the others hidden.
    EXPECT_EQ(list.GetItem(), third);
    EXPECT_EQ(third->index, 0);
    list.Clear();
    EXPECT_EQ(list.GetItem([&](const GUIItem& entry) { return &entry == third; }), third);
    EXPECT_EQ(States(list), "ooO");
    EXPECT_EQ(list[-1], nullptr);
    EXPECT_THROW(list.GetItem(-1), std::out_of_range);
    // Entry 0 exists, but its template carries an IconPrefab and no TabItem.
    EXPECT_THROW(list.GetItem<TabItem>(0), std::runtime_error);
}

TEST_F(GUIListTest, ATemplateWithoutAnEntryAddsNothing) {
    GUIList& list = ListOf("{}");
    // The template gives an object without a GUIItem, so the call throws and must leave neither an
    // entry nor a stray child.
    EXPECT_THROW(list.getElement(0), std::runtime_error);
    EXPECT_TRUE(list.Entries().empty() && list.GetObject().Children().empty());
}

TEST_F(GUIListTest, ADestroyedEntryIsMadeAnewInItsPlace) {
    GUIList& list = Tiles();
    list.Clear(3, true);
    DestroyNow(&list[1]->GetObject());
    EXPECT_EQ(list.Count(), 2);
    list.Clear();
    // The destroyed entry's slot stays reserved, so the new one takes place 1 between its
    // neighbours rather than the end.
    EXPECT_EQ(list.getElement(1)->GetObject().SiblingIndex(), 1);
    EXPECT_EQ(States(list), "oOo");
}

TEST_F(GUIListTest, AuthoredEntriesStartHiddenAndWakingWipesNothing) {
    auto& list = Build<GUIList>(R"({"active": false,
        "parts": [{"is": "GUIList", "entryTemplate": "#a", "entries": ["#a", "#b"]}],
        "children": [{"name": "a", "parts": ["GUIItem"]}, {"name": "b", "parts": ["GUIItem"]}]})");
    // The entry is initialised while the list is still inactive; waking must neither hide it nor
    // take its mark.
    list.getElement(1)->Init();
    list.GetObject().SetActive(true);
    EXPECT_EQ(States(list), "oI");
}

TEST_F(GUIListTest, AnIconSoundsOnceAShowingAndHidesAnEmptyCaption) {
    GUIList& list = Tiles();
    auto& tile = *list.GetItem<IconPrefab>(0);
    tile.Init(&Sprite::Get("bread"), "", false);
    EXPECT_FALSE(tile.TextPanel->IsActive());
    // A second Init within the same showing stays silent, so one sound is counted. After Clear the
    // entry is shown anew and sounds again.
    tile.Init(&Sprite::Get("bread"), GUIItem::BadColor(), "1/2", true);
    EXPECT_EQ(TextOf("label"), "1/2");
    EXPECT_EQ(sounds.size(), 1u);

    list.Clear();
    list.GetItem<IconPrefab>(0)->Init(nullptr, true, true);
    EXPECT_EQ(sounds.size(), 2u);
    EXPECT_EQ(TextOf("label"), "?");
    EXPECT_EQ(tile.Image->GetSprite(), nullptr);
    EXPECT_EQ(tile.Text->GetColor(), GUIItem::BadColor());
}

TEST_F(GUIListTest, OutlinesMatchTheCaptionsColour) {
    Data("settings/FontColorSettings.json", R"({"goodOutlineColor": "#00ff00", "badOutlineColor": "#ff0000"})");
    auto& text = Build<Text>(R"({"text": {}})");
    // Good and bad take their effects from the settings above, while the warning colour falls back
    // to the standard outline.
    for (auto [color, effect] : {std::pair(GUIItem::GoodColor(), Color(0, 1, 0)),
                                 {GUIItem::BadColor(), Color(1, 0, 0)},
                                 {GUIItem::WarningColor(), GUIItem::StandartOutlineColor()}}) {
        GUIItem::ExtendedChangeColor(color, &text);
        EXPECT_EQ(text.OutlineColor(), effect);
        EXPECT_EQ(text.ShadowColor(), effect);
    }
}

TEST_F(GUIListTest, AnInactiveIconIsGreyAndGetsItsOwnMaterialBack) {
    auto& tile =
        *ListOf(R"({"use": "widgets/IconTile", "set": {"icon/Image.material": "Ice"}})").GetItem<IconPrefab>(0);
    tile.SetActive(false);
    EXPECT_EQ(tile.Image->GetMaterial().shader, Shader::Grey);
    EXPECT_TRUE(tile.GetComponent<Group>()->IsGrey());
    tile.SetActive(true);
    // The authored Ice has to be remembered while the icon is grey; falling back to a default
    // material would fail here.
    EXPECT_EQ(tile.Image->GetMaterial().shader, Shader::Ice);
    EXPECT_EQ(tile.GetComponent<Group>()->Alpha(), 1);
}

// Runs the same wave for both ways of delaying an entry: the icon's own option and the separate
// GUIItemAnimDelay part.
struct StaggerTest : GUIListTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Entries, StaggerTest,
                         testing::Values(R"({"use": "widgets/IconTile", "animator": {},
                                             "iconPrefab": {"UseAnimDelay": true, "ItemAnim": "#"}})",
                                         R"({"animator": {}, "parts": ["GUIItem", "GUIItemAnimDelay"]})"));

TEST_P(StaggerTest, EntriesStartInAWaveThatPeaksAtTheSeventh) {
    GUIList& list = ListOf(GetParam());
    for (int i = 0; i < 14; ++i) list.getElement(i);
    auto moving = [&] {
        std::string flags;
        for (GUIItem& entry : list) flags += entry.GetComponent<Animator>()->Speed() > 0 ? '+' : '-';
        return flags;
    };
    EXPECT_EQ(moving(), "--------------");
    RunFor(0.17);
    // The delay grows up to index 6 and shrinks after it. At 0.17 the entries five or more places
    // from 6 are moving, so 0, 1 and 11 to 13, while 2 and 10 still wait. By 0.42 all have begun.
    EXPECT_EQ(moving(), "++---------+++");
    RunFor(0.25);
    EXPECT_EQ(moving(), "++++++++++++++");
}

TEST_F(GUIListTest, TabsReportTapsAlsoAfterTheListWasRefilled) {
    GUIList& tabs = ListOf(R"({"use": "widgets/Tab"})");
    std::vector<int> tapped;
    // The second round sets up the same entries again. A single tap must then report 11 once, so
    // the first round's callback is replaced, not joined.
    for (int round = 0; round < 2; ++round) {
        tabs.Clear();
        for (int i = 0; i < 2; ++i)
            tabs.GetItem<TabItem>(i)->Init(nullptr, i * 3, i == 0, 10 + i,
                                           {&tabs, [&](int number) { tapped.push_back(number); }}, "Seeds");
    }
    RunFor(0.3);
    EXPECT_EQ(tabs[0]->GetObject().FindChild("face/selected")->GetComponent<Image>()->GetColor().a, 1);
    TapWidget(tabs[1]->GetObject());
    EXPECT_EQ(tapped, std::vector{11});
    EXPECT_EQ(sounds, std::vector<std::string>{"tap"});

    auto& second = *tabs.GetItem<TabItem>(1, false);
    // KeepBadge leaves the 3 that came from i * 3 above, while passing 0 takes the badge away.
    second.Reset(true, TabItem::KeepBadge);
    EXPECT_EQ(TextOf("badge"), "3");
    second.Reset(true, 0);
    EXPECT_EQ(FindWidget("badge"), nullptr);
}

TEST_F(GUIListTest, ATabThatWasHiddenWhileSelectedLosesThatLook) {
    GUIList& tabs = ListOf(R"({"parts": [{"is": "TabItem", "anims": "#"}], "clipPlayer": {"clips": {
        "Pressed": {"tracks": {"scale": [[0, 1], [0.1, 2]]}}, "Normal": {"tracks": {"scale": [[0, 2], [0.1, 1]]}}}}})");
    auto& tab = *tabs.GetItem<TabItem>(0);
    tab.Reset(true);
    RunFor(0.2);
    // Selecting a selected tab must not replay Pressed, which begins at scale 1; the scale has to
    // stay at 2.
    tab.Reset(true);
    Frames();
    EXPECT_EQ(tab.GetObject().LocalScale().x, 2);
    tabs.Clear();
    // The tab was hidden while selected, so its reuse as unselected must still end at scale 1.
    tabs.GetItem<TabItem>(0)->Reset(false);
    RunFor(0.2);
    EXPECT_EQ(tab.GetObject().LocalScale().x, 1);
}

// With a passive picture the toggle changes sprites at full alpha; without one it drops alpha to
// 0.5.
TEST_F(GUIListTest, AToggleFadesUnlessItHasASecondPicture) {
    auto& fading = Build<SpriteToggle>(R"({"use": "widgets/CheckMark"})");
    auto& changing = Build<SpriteToggle>(R"({"use": "widgets/CheckMark", "spriteToggle": {"passiveSprite": "bread"}})");
    fading.SetActive(false);
    changing.SetActive(false);
    EXPECT_EQ(fading.GetComponent<Image>()->GetColor().a, 0.5f);
    EXPECT_EQ(changing.GetComponent<Image>()->GetColor().a, 1);
    EXPECT_EQ(changing.GetComponent<Image>()->GetSprite(), &Sprite::Get("bread"));
}

}
