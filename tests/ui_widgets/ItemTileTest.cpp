/*
 * Checks the item tiles: their text and colour, how they follow the player's count, and where a
 * tap on them leads. Most tests build a window of two tiles from a named template, take the left
 * one as the type they need, call Init in one of its forms and then give items, tap or let time
 * run. Init may be called again on the same tile, and many tests check that nothing of the earlier
 * content stays behind. Taps end in the hint, in a handler bound by the test, in a purchase or in
 * a request for the bank.
 */
#include "TileTest.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/anim/Animator.h"
#include "engine/ui/Image.h"
#include "ui_widgets/tiles/BadgeItemPrefab.h"
#include "ui_widgets/tiles/BuyItemPrefab.h"
#include "ui_widgets/tiles/ClickableItemPrefab.h"
#include "ui_widgets/tiles/VIPBoosterItemPrefab.h"

namespace {

class ItemTile : public TileTest {
protected:
    // These templates are registered in the constructor, so they exist before a test builds its
    // widgets from them by name. Both extend the plain item tile.
    ItemTile() {
        Data("templates/widgets/ClickableTile.json", R"({ "use": "widgets/ItemTile",
            "parts": [{ "is": "ClickableItemPrefab", "iconScaleTweener": "#icon" }],
            "children": [{ "name": "icon", "tweenScale": { "enabled": false } }] })");
        Data("templates/widgets/BoosterTile.json", R"({ "use": "widgets/ItemTile", "parts": ["VIPBoosterItemPrefab"],
            "children": [{ "name": "label", "counterText": { "text": "#." } }] })");
    }
    // The template named here has to carry a component of type Tile, as the left widget is
    // returned as that type.
    template <class Tile = ItemPrefab> Tile& Start(std::string_view name) {
        StartWith(name);
        return WidgetAt<Tile>("left");
    }
};

// A bankAt of -1 means that no request for the bank has come yet.
struct TapCounter : Object {
    void Count(ItemPrefab&) { ++taps; }
    void OnBank(int id) { bankAt = id; }
    int taps = 0, bankAt = -1;
};

TEST_F(ItemTile, TellsWhatIsOwnedOfWhatIsNeeded) {
    ItemPrefab& tile = Start("NeedTile");
    struct Case {
        double owned, needed;
        std::string text;
        bool enough;
    };
    // The owned count is left out in two of the cases: 120 of 80, one and a half times the need,
    // shows "80" where 119 still shows "119/80", and 0 of 200 shows "200". Colour and source
    // button depend only on whether the need is met.
    for (const Case& c : {Case{3, 5, "3/5", false}, Case{5, 5, "5/5", true}, Case{119, 80, "119/80", true},
                          Case{120, 80, "80", true}, Case{0, 200, "200", false}}) {
        SCOPED_TRACE(c.text);
        tile.Init(Good("wheat"), c.needed, c.owned, true, true);
        EXPECT_EQ(TextOf("left/label"), c.text);
        EXPECT_EQ(tile.Text->GetColor(), c.enough ? GUIItem::GoodColor() : GUIItem::BadColor());
        EXPECT_EQ(Shown("left/source"), !c.enough);
    }

    // The case before left the source button visible, so the empty item also has to hide it,
    // besides clearing the sprite and the entry.
    tile.Init(Item(), true, true, true);
    EXPECT_EQ(TextOf("left/label"), "?");
    EXPECT_EQ(tile.Image->GetSprite(), nullptr);
    EXPECT_EQ(tile.EntryID(), -1);
    EXPECT_FALSE(Shown("left/source"));
}

TEST_F(ItemTile, FollowsTheCountUntilItShowsSomethingElse) {
    ItemPrefab& tile = Start("ItemTile");
    // The owned count of 1 is only passed in; the player holds no wheat from this test yet. The
    // gift of two wheat below therefore gives "2/5" and not "3/5": the player's real count
    // replaces the passed one.
    tile.Init(Good("wheat"), 5., 1., true, true);
    Give("milk", 2);
    EXPECT_EQ(TextOf("left/label"), "1/5");
    Give("wheat", 2);
    EXPECT_EQ(TextOf("left/label"), "2/5");

    // This form shows the size of a stack and no need, so neither gift may change the 7, and the
    // wheat of the earlier form must be forgotten.
    tile.Init(Stack("milk", 7), false, true, true);
    Give("wheat", 1);
    Give("milk", 1);
    EXPECT_EQ(tile.Entry(), Good("milk"));
    EXPECT_EQ(TextOf("left/label"), "7");
    EXPECT_EQ(tile.Text->GetColor(), GUIItem::StandartColor());

    // The player now holds three wheat, hence "3/5". The fourth arrives while the tile is hidden,
    // and its text must stay as it was.
    tile.Init(Stack("wheat", 5), true, true, true);
    tile.GetObject().SetActive(false);
    Give("wheat", 1);
    EXPECT_EQ(tile.Text->GetText(), "3/5");
}

TEST_F(ItemTile, ATapNeedsAnActiveTileAndAReleaseOnIt) {
    ItemPrefab& tile = Start("ItemTile");
    auto counter = Make<TapCounter>();
    tile.OnTapCustom.Add<&TapCounter::Count>(counter.Get());

    // The third argument makes the tile inactive, so the first tap must not count. The drag after
    // SetActive is pressed on the left tile but released over the right one, which is no tap
    // either.
    tile.Init(Good("wheat"), "", false, true);
    TapWidget("left");
    tile.SetActive(true);
    DragWidget("left", "right");
    EXPECT_EQ(counter->taps, 0);

    TapWidget("left");
    EXPECT_EQ(counter->taps, 1);
    // With a handler bound to OnTapCustom, the tap reaches it and no hint opens.
    EXPECT_FALSE(Hint().IsOpened());
}

TEST_F(ItemTile, ACurrencyHasNoHint) {
    Start("ItemTile").Init(Stack("coins", 5), false, true, true);
    TapWidget("left");
    EXPECT_FALSE(Hint().IsOpened());
}

TEST_F(ItemTile, ABadgeDoesNotOutliveItsItem) {
    auto& tile = Start<BadgeItemPrefab>("BadgeTile");
    tile.SetBadge(true, "3");
    // Without a text the badge keeps the one it had, here "3". Init with an item then hides the
    // badge.
    tile.SetBadge(true);
    EXPECT_EQ(TextOf("left/badge"), "3");
    tile.Init(Good("wheat"), "", true, true);
    EXPECT_FALSE(Shown("left/badge"));
}

TEST_F(ItemTile, AMarkedTileWaitsForItsTurnAndTakesItsMark) {
    auto& tile = Start<MarkedItemPrefab>("MarkedTile");
    tile.Init(Good("wheat"), 2., 1., 0.1f, true);
    // The second Init replaces the delay of the first. Were the 0.1 seconds still running, the
    // animator would already be playing at 0.4; it has to start only after 0.5.
    tile.Init(Good("wheat"), 2., 1., 0.5f, true);
    EXPECT_FALSE(Shown("left/tick"));
    RunFor(0.4);
    EXPECT_EQ(tile.GetComponent<Animator>()->Speed(), 0);
    RunFor(0.2);
    EXPECT_EQ(tile.GetComponent<Animator>()->Speed(), 1);

    // The need was two, so this gift meets it and the tick appears without another Init.
    Give("wheat", 2);
    EXPECT_TRUE(Shown("left/tick"));
    // The mark waits too: at 0.4 seconds its scale is still 0, and at 0.9 it has grown to full
    // size.
    tile.ShowMark(0.5f);
    RunFor(0.4);
    EXPECT_EQ(WidgetAt("left/mark").LocalScale().x, 0);
    RunFor(0.5);
    EXPECT_FLOAT_EQ(WidgetAt("left/mark").LocalScale().x, 1);
}

TEST_F(ItemTile, BuysWhatIsMissingAlsoAfterTheCountHasChanged) {
    auto& tile = Start<BuyItemPrefab>("BuyTile");
    Give("gems", 100);
    int bought = 0;
    tile.Init(Stack("timber", 5), {&tile, [&] { ++bought; }}, nullptr);
    // Three of the five timber are now owned, so the price must be that of the missing two, not of
    // the five known at Init. Two frames pass before the new price is read.
    Give("timber", 3);
    Frames(2);
    const double price = GamePricing::ItemPrice(Stack("timber", 2));
    EXPECT_EQ(TextOf("left/amount"), ToText(price));

    TapWidget("left/buy");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(Count("timber"), 5);
    EXPECT_EQ(Count("gems"), 100 - price);
    // The purchase fills the need exactly, so the tile changes to its completed mode and takes the
    // buy button away.
    EXPECT_EQ(tile.Mode(), BuyItemPrefab::ItemMode::TaskComplete);
    EXPECT_FALSE(Shown("left/buy"));
}

TEST_F(ItemTile, ALackingCurrencyLeadsToTheBank) {
    auto& tile = Start<BuyItemPrefab>("BuyTile");
    auto counter = Make<TapCounter>();
    Payment::OnBankWindowRequested.Add<&TapCounter::OnBank>(counter.Get());
    tile.Init(Stack("coins", 5), {}, nullptr);
    Frames(2);
    TapWidget("left/bank");
    // The request carries the id of the lacking currency.
    EXPECT_EQ(counter->bankAt, Item::CoinID());
}

TEST_F(ItemTile, APulseAlwaysBeginsSmallAndComesBack) {
    auto& tile = Start<ClickableItemPrefab>("ClickableTile");
    auto scale = [&] { return tile.Image->GetObject().LocalScale().x; };
    tile.MaximazeIcon();
    RunFor(0.2);
    EXPECT_GT(scale(), 1.05f);
    // This pulse begins while the first is still running with the icon enlarged. The scale has to
    // jump back to 1 at once, or repeated pulses would start from an ever larger icon.
    tile.MaximazeIcon();
    EXPECT_FLOAT_EQ(scale(), 1);
    RunFor(0.15);
    EXPECT_GT(scale(), 1.15f);
    RunFor(0.3);
    EXPECT_FLOAT_EQ(scale(), 1);

    // Both numbers are passed in and shown as they are, though the test gives the player no milk.
    tile.Init(ItemId("milk"), 150, 300);
    EXPECT_EQ(TextOf("left/label"), "150/300");
    TapWidget("left");
    EXPECT_EQ(HintTitle(), "Milk");
}

TEST_F(ItemTile, AClickableTileMasksItsTextAndKnowsTheItemOfEveryForm) {
    StartPlayer();
    // This tile is built alone, without the window, to set a mask: the text "3" becomes "x3".
    auto& tile = *BuildUi(R"({ "use": "widgets/ClickableTile", "clickableItemPrefab": { "mask": "x{0}" } })")
                      .GetComponent<ClickableItemPrefab>();
    tile.Init(Good("milk"), Color::White, "3");
    EXPECT_EQ(tile.Text->GetText(), "x3");
    EXPECT_EQ(tile.ItemId(), ItemId("milk"));
    tile.Init(Stack("wheat", 2), true, true, true);
    EXPECT_EQ(tile.ItemId(), ItemId("wheat"));
}

TEST_F(ItemTile, ABoosterTileTellsOfItsBoosterAndShowsWhenItIsHeld) {
    auto& tile = Start<VIPBoosterItemPrefab>("BoosterTile");
    tile.Init(BoosterType::None);
    TapWidget("left");
    EXPECT_FALSE(Hint().IsOpened());

    tile.Init(BoosterType::FreeSeeds);
    TapWidget("left");
    EXPECT_EQ(TextOf("ItemHint/description"), VIP::GetSettings(BoosterType::FreeSeeds)->Description());

    tile.Init(Good("coins"), "5", true, true);
    EXPECT_EQ(tile.Text->GetColor(), GUIItem::StandartColor());
    VIP::BoosterAddLevel(BoosterType::FreeSeeds);
    // The colour is compared after a new Init with the same arguments, so only the booster gained
    // in between can account for the change.
    tile.Init(Good("coins"), "5", true, true);
    EXPECT_NE(tile.Text->GetColor(), GUIItem::StandartColor());
    // The label must have reached the second number within 1.5 seconds.
    tile.BonusMode(5, 10);
    RunFor(1.5);
    EXPECT_EQ(TextOf("left/label"), "10");
}

TEST_F(ItemTile, ABonusTileShowsItsBonusAndIsEmptyWithoutOne) {
    auto& tile = Start<VIPBoosterItemPrefab>("BoosterTile");
    const BoosterBonus* bonus = VIP::GetBonuses(BoosterType::Multitool).front();
    tile.Init(bonus);
    EXPECT_EQ(TextOf("left/label"), bonus->Title());

    // The cast selects the overload that takes a bonus; a bare nullptr names no type to choose by.
    tile.Init(static_cast<const BoosterBonus*>(nullptr));
    TapWidget("left");
    EXPECT_FALSE(Shown("left/label") || tile.Image->GetSprite() || Hint().IsOpened());
}

}
