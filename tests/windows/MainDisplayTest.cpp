/*
 * Tests the main display as a laid-out whole: where its widgets stand, when they leave the screen,
 * and when its badge and buttons appear. The fixture starts a player with a display and optional
 * windows given as JSON, then waits until the interface has settled. After that, tests change
 * global state such as screen size, window manager, news report or visited friend, let frames
 * pass, and look widgets up by path. The order matters, because what is shown follows an event or
 * a frame rather than the assignment itself.
 */
#include "economy/shop/NewsReport.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Group.h"
#include "services/ads/BannersVostek.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "windows/main_display/ShopButton.h"
#include "windows/main_display/UIMainInterface.h"

namespace {

class MainDisplay : public EntityTest {
protected:
    // The display comes first here because most tests vary only that, while TestInterface::With
    // takes the windows first.
    void Start(std::string_view hud = R"({ "use": "display/MainDisplay" })", std::string_view windows = "") {
        StartPlayer(TestInterface::With(windows, hud));
        TestInterface::Settle();
    }
    static Rect RectOf(std::string_view path) { return Frame::Of(WidgetAt(path)).ScreenRect(); }
    // Edges count as inside, so a widget flush with the border passes. A single corner beyond it
    // fails, even if most of the widget can be seen.
    static bool IsOnScreen(std::string_view path) {
        Rect rect = RectOf(path);
        return rect.Min().x >= 0 && rect.Min().y >= 0 && rect.Max().x <= float(Screen::Size().x) &&
               rect.Max().y <= float(Screen::Size().y);
    }
};

int refreshes = 0;
void CountRefresh() { ++refreshes; }

}

TEST_F(MainDisplay, EverythingStandsApartOnEveryScreenWithAllPlacesTaken) {
    Start();
    std::vector<std::string> widgets{"top/experience", "top/coins", "top/gems", "top/settings",
                                     "top/storage",    "top/silo",  "shop"};
    const std::tuple<std::string_view, int, Vector2> places[] = {{"quests", 3, {300, 96}},
                                                                 {"rightEdge", 5, {84, 84}},
                                                                 {"bottomRight", 2, {104, 104}},
                                                                 {"bottomLeft", 1, {420, 150}}};
    for (auto [place, count, size] : places)
        for (int i = 0; i < count; ++i) {
            widgets.push_back(Format("{0}{1}", place, i));
            BuildUnder(&WidgetAt(place), Format(R"({ "frame": { "size": [{0}, {1}] } })", size.x, size.y))
                .SetName(widgets.back());
        }
    for (Vector2Int size : {Vector2Int(1600, 900), {900, 1600}, {1024, 768}, {768, 1024}, {2400, 1080}}) {
        Screen::SetSize(size);
        RunFor(0.1);
        // Read only after the new size has been applied, since the scale factor belongs to the
        // current screen. The product is in the same pixels as size.y, which the check below
        // relies on.
        const float bannerHeight = 90 * Canvas::ScaleFactor();
        BannersVostek::OnShown(bannerHeight);
        Frames();
        for (std::string_view one : widgets) {
            SCOPED_TRACE(Format("{0} at {1} x {2}", one, size.x, size.y));
            EXPECT_TRUE(IsOnScreen(one));
            EXPECT_LE(RectOf(one).Max().y, float(size.y) - bannerHeight);
            // One comparison covers both cases: two different widgets must not overlap, while a
            // widget paired with itself must.
            for (std::string_view other : widgets)
                EXPECT_EQ(RectOf(one).Overlaps(RectOf(other)), one == other) << other;
        }
    }
}

TEST_F(MainDisplay, LeavesWhileItsPartIsHidden) {
    Start();
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
    GUIManager::UIHide(nullptr, {"Bubbles"});
    RunFor(0.5);
    EXPECT_TRUE(IsOnScreen("coins"));

    GUIManager::UIHide(nullptr, {"Main"});
    RunFor(0.5);
    EXPECT_FALSE(IsOnScreen("coins"));
    SceneObject& display = WidgetAt("MainDisplay");
    // Switching the object off and on must not bring the display back: the hidden state has to
    // outlast its activation.
    display.SetActive(false);
    display.SetActive(true);
    RunFor(0.5);
    EXPECT_FALSE(IsOnScreen("coins"));

    GUIManager::UIReset(nullptr);
    RunFor(0.5);
    EXPECT_TRUE(IsOnScreen("coins"));
}

TEST_F(MainDisplay, WhatASheetWouldCutMakesWayWhileItIsOpen) {
    Screen::SetSize({1200, 900});
    Start(R"({ "use": "display/MainDisplay" })",
          R"({ "name": "sheet", "use": "widgets/Sheet", "parts": ["WindowBase"] })");
    Me().SetLevel(7);
    Frames(2);
    // Exactly 1, so a group still fading counts as not shown. Hence the Settle before each check.
    auto isShown = [](std::string_view path) { return WidgetAt<Group>(path).Alpha() == 1; };
    WindowBase& sheet = *GUIManager::OpenWindow<WindowBase>();
    TestInterface::Settle();
    EXPECT_FALSE(isShown("bottomRight/rooms"));
    EXPECT_TRUE(isShown("bottomRight/shop"));
    sheet.Close();
    TestInterface::Settle();
    EXPECT_TRUE(isShown("bottomRight/rooms"));
    // One that dims the display lies over it.
    sheet.SetSettings(WindowSettings::Normal);
    sheet.Open();
    TestInterface::Settle();
    EXPECT_TRUE(isShown("bottomRight/rooms"));
}

TEST_F(MainDisplay, RefreshesTwiceForTheOwnProfile) {
    Start();
    // Added after Start, so refreshes made while starting are not counted.
    UIMainInterface::callRefresh.Add<&CountRefresh>();
    SaveAndReload();
    EXPECT_EQ(refreshes, 2);
}

TEST_F(MainDisplay, BadgeAndSocialButtonShowOnlyAtHome) {
    Start(R"({ "parts": ["UIMainInterface"], "children": [
        { "name": "news", "use": "widgets/Badge", "newShopItemsIndicator": { "count": "#label", "pattern": "+{0}" } },
        { "name": "friends", "parts": ["SuperfriendlyButton"] } ] })");
    EXPECT_FALSE(FindWidget("news"));
    EXPECT_FALSE(FindWidget("friends"));

    Me().SetLevel(Player::FBLevel());
    NewsReport::CurrentReport().NewEntities = {&Kind("well"), &Kind("oak")};
    // The entry counts as one item whatever its capacity of 2: two new kinds plus one entry give
    // 3, which the pattern turns into "+3".
    NewsReport::CurrentReport().IncreasedCapacity = {{&Kind("field"), 2}};
    Player::OnLevelUpAnimationCall(Me(), Me().Level());
    EXPECT_EQ(TextOf("news/label"), "+3");
    EXPECT_TRUE(FindWidget("friends"));

    VisitFriend();
    EXPECT_FALSE(FindWidget("news"));
    EXPECT_FALSE(FindWidget("friends"));
    ReturnHome();
    EXPECT_TRUE(FindWidget("news"));
    EXPECT_TRUE(FindWidget("friends"));
}

TEST_F(MainDisplay, TheShopButtonCountsAtEveryWindowAndChangesForAVisit) {
    Start(R"({ "name": "button", "use": "display/ShopButton" })",
          R"({ "name": "other", "use": "widgets/Window", "parts": ["WindowBase"] })");
    ASSERT_EQ(&ShopButton::Instance()->GetObject(), &WidgetAt("button"));
    EXPECT_FALSE(FindWidget("button/news"));
    NewsReport::CurrentReport().NewEntities = {&Kind("well"), &Kind("oak")};
    NewsReport::CurrentReport().IncreasedCapacity = {{&Kind("field"), 2}};
    // Filling the report does not touch the button in this test; opening or closing a window makes
    // it count again. With the new kinds cleared, closing leaves the one capacity entry, hence
    // "1".
    WindowBase& other = *GUIManager::OpenWindow<WindowBase>();
    EXPECT_EQ(TextOf("button/news/label"), "3");
    NewsReport::CurrentReport().NewEntities.clear();
    other.CloseNow();
    EXPECT_EQ(TextOf("button/news/label"), "1");
    NewsReport::CurrentReport().IncreasedCapacity.clear();
    // No window opens or closes here, so the level change has to bring the recount that removes
    // the badge.
    Me().SetLevel(Me().Level() + 1);
    EXPECT_FALSE(FindWidget("button/news"));

    NewsReport::CurrentReport().NewEntities = {&Kind("well")};
    VisitFriend();
    EXPECT_FALSE(FindWidget("button/news") || FindWidget("button/shop"));
    ReturnHome();
    EXPECT_TRUE(FindWidget("button/news") && FindWidget("button/shop"));
    NewsReport::CurrentReport().NewEntities.clear();
    // After a bare change of the report, an explicit refresh is the remaining way to recount.
    UIMainInterface::Refresh();
    EXPECT_FALSE(FindWidget("button/news"));
}
