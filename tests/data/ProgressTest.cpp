/*
 * Builds the news report for each level from 2 to 20 and expects shop news or a new recipe whose
 * product is no currency.
 */
#include "economy/shop/NewsReport.h"
#include "state/items/ItemData.h"
#include "support/GameTest.h"

using Progress = GameTest;

TEST_F(Progress, EachLevelTo20BringsSomethingNew) {
    StartEngine();
    for (int level = 2; level <= 20; ++level) {
        const NewsReport& news = NewsReport::CreateReport(level);
        // The window passes over what a shop will pay coins for.
        const bool hasNewGoods = std::ranges::any_of(
            news.NewReceipes, [](const ItemData* product) { return !product->Settings().IsCurrency; });
        EXPECT_TRUE(news.ShopNewsCount() > 0 || hasNewGoods) << "Level " << level;
    }
}
