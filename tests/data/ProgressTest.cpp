#include "economy/shop/NewsReport.h"
#include "support/GameTest.h"

using Progress = GameTest;

TEST_F(Progress, EachLevelTo20BringsSomethingNew) {
    StartEngine();
    for (int level = 2; level <= 20; ++level) {
        const NewsReport& news = NewsReport::CreateReport(level);
        EXPECT_GT(news.ShopNewsCount() + int(news.NewReceipes.size()), 0) << "Level " << level;
    }
}
