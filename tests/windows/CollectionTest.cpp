/*
 * Drives a collection tile through buying its missing item with gems, and a bonus label through
 * being switched on and off. Both tests build a scene, reach the part under test by its widget and
 * call it directly, then let frames pass before they check what is shown.
 */
#include "services/statistics/Statistics.h"
#include "windows/RecipeWindowTest.h"
#include "windows/collections/CollectionBonusController.h"
#include "windows/collections/CollectionItemPrefab.h"

namespace {

// Holds the strings of the latest event alone, since assign replaces the former ones; they are
// copied because a span doesn't own its data.
std::vector<std::string> reported;
void Report(std::string_view, int, std::span<const std::string> data) { reported.assign(data.begin(), data.end()); }

using Collection = RecipeWindowTest;

TEST_F(Collection, ABoughtItemArrivesAlsoInAFullBarn) {
    Data("templates/CollectionTile.json", R"({ "use": "widgets/ItemTile",
        "modeSwitcher": { "mode": -1, "ModeObjects": [{ "ModeName": "None" }, { "ModeName": "Ready" }] },
        "parts": [{ "is": "CollectionItemPrefab", "twin": "#shadow", "modes": "#", "BuyButton": "#buy" }],
        "children": [{ "name": "shadow", "image": {} }, { "name": "buy", "use": "widgets/AgreeButton" }] })");
    Start(R"({ "name": "widget", "use": "CollectionTile" })");
    Give("bread", 100), Give("gems", 20);
    Statistics::OnEvent.Add<&Report>();
    auto& tile = WidgetAt<CollectionItemPrefab>("widget");
    const Item brick = Stack("brick", 1);
    tile.Init(brick.Data(), true);
    TapWidget("widget/buy");
    TestInterface::Settle();
    TapWidget("Dialog/Button");
    TestInterface::Settle();

    // The expected price comes from the pricing code itself, so other price data doesn't break the
    // check while twenty gems suffice.
    EXPECT_EQ(Count("gems"), 20 - GamePricing::ItemPrice(brick));
    EXPECT_EQ(reported, (Names{"buy_item", "brick"}));
    tile.Init(brick.Data(), false);
    EXPECT_EQ(TextOf("widget/label"), "1");
    EXPECT_FALSE(Shown("widget/buy"));
}

TEST_F(Collection, ALabelAppearsAPassLaterUnlessItIsSwitchedOffAgain) {
    Start(R"({ "name": "widget", "use": "collections/BonusLabel" })");
    auto& label = WidgetAt<CollectionBonusController>("widget");
    label.SetEnable(false);
    label.SetEnable(true);
    EXPECT_FALSE(Shown("widget"));
    Frames(2);
    EXPECT_TRUE(Shown("widget"));

    // In the opposite order the last call has to win too, even over a label that is already
    // showing.
    label.SetEnable(true);
    label.SetEnable(false);
    Frames(2);
    EXPECT_FALSE(Shown("widget"));
}

}
