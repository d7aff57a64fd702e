#include "services/statistics/Statistics.h"
#include "windows/RecipeWindowTest.h"
#include "windows/collections/CollectionBonusController.h"
#include "windows/collections/CollectionItemPrefab.h"

namespace {

std::vector<std::string> reported;
void Report(std::string_view, int, std::span<const std::string> data) { reported.assign(data.begin(), data.end()); }

class Collection : public RecipeWindowTest {
protected:
    void StartWith(std::string_view widget) {
        Start(Format(R"({ "name": "widget", "use": "collections/{0}" })", widget));
    }
};

TEST_F(Collection, ABoughtItemArrivesAlsoInAFullBarn) {
    StartWith("ItemTile");
    Give("bread", 100), Give("gems", 20);
    Statistics::OnEvent.Add<&Report>();
    auto& tile = WidgetAt<CollectionItemPrefab>("widget");
    const Item brick = Stack("brick", 1);
    tile.Init(brick.Data(), true);
    TapWidget("widget/buy");
    TestInterface::Settle();
    TapWidget("Dialog/Button");
    TestInterface::Settle();

    EXPECT_EQ(Count("gems"), 20 - GamePricing::ItemPrice(brick));
    EXPECT_EQ(reported, (Names{"buy_item", "brick"}));
    tile.Init(brick.Data(), false);
    EXPECT_EQ(TextOf("widget/label"), "1");
    EXPECT_FALSE(Shown("widget/buy"));
}

TEST_F(Collection, ALabelAppearsAPassLaterUnlessItIsSwitchedOffAgain) {
    StartWith("BonusLabel");
    auto& label = WidgetAt<CollectionBonusController>("widget");
    label.SetEnable(false);
    label.SetEnable(true);
    EXPECT_FALSE(Shown("widget"));
    Frames(2);
    EXPECT_TRUE(Shown("widget"));

    label.SetEnable(true);
    label.SetEnable(false);
    Frames(2);
    EXPECT_FALSE(Shown("widget"));
}

}
