/*
 * Drives the trading window as a player would, with taps on rows and buttons, then checks the
 * modes of the rows, the open windows and the goods, coins and gems behind them. Where a test
 * needs a trader, its kind is declared before Start, and the trader itself is created and repaired
 * by Opened afterwards. Goods loaded straight into a trader bypass the window, so it learns of
 * them at the next Open or Refresh. Rows are looked up by index for each check, and simulated time
 * has to run between an act and what it brings about.
 */
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "engine/ui/Button.h"
#include "game_economy/TraderTest.h"
#include "game_economy/trader/FestivalBoxItem.h"
#include "game_economy/trader/UINewFestivalInterface.h"
#include "quests/steps/Tutorial.h"
#include "support/TestInterface.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "windows/parts/FestivalFireworks.h"

using testing::ElementsAre;
using testing::IsEmpty;
using TestInterface::Settle;
using Mode = FestivalBoxItem::Mode;

namespace {

class TraderWindow : public TraderTest {
protected:
    // Hides the base's Start instead of overriding it, so a call through TraderTest would build
    // the scene without these windows.
    void Start() {
        TraderTest::Start(TestInterface::With(
            R"({ "use": "windows/Progress" }, { "use": "windows/Storage" }, { "use": "windows/Fair" })", "",
            R"({ "use": "market/Fireworks" })"));
        Settle();
    }
    static UINewFestivalInterface& Window() { return *UINewFestivalInterface::Instance(); }
    // The window starts with what the trader offers; tab 1 holds what the player sells. The result
    // is taken before the wait, so a false may still be followed by another window coming up.
    static bool Open(EntityTrader& trader, bool toSell = false) {
        const bool opened = Window().Open(&trader);
        if (toSell) Window().OnTabClicked(1);
        RunFor(1.5);
        return opened;
    }
    static FestivalBoxItem& Row(int index) {
        return dynamic_cast<FestivalBoxItem&>(*WidgetAt<GUIList>("Fair/list")[index]);
    }
    static std::vector<Mode> Rows() {
        std::vector<Mode> modes;
        for (GUIItem& row : WidgetAt<GUIList>("Fair/list"))
            modes.push_back(static_cast<FestivalBoxItem&>(row).CurrentMode());
        return modes;
    }
    static void Touch(SceneObject& widget) {
        TapWidget(widget);
        RunFor(1);
    }
};

TEST_F(TraderWindow, TheStallSellsWhatIsPickedAndFinishesForThePriceThatItShows) {
    Trader("stall", R"("SellAsPack": false, "sellSpeedUpPrice": 3)");
    Start();
    EntityTrader& stall = Opened("stall");
    Give("fig", 10);
    Open(stall, true);
    EXPECT_THAT(Rows(), ElementsAre(Mode::Empty, Mode::Empty, Mode::Empty, Mode::Empty, Mode::Slot));
    EXPECT_FALSE(FindWidget("Fair/action"));

    Touch(Row(1).GetObject());
    Touch(WidgetAt("Storage/close"));  // back to the stall
    Touch(Row(1).GetObject());
    Touch(WidgetAt("Storage/fig"));
    Touch(WidgetAt("Storage/max"));
    Touch(WidgetAt("Storage/send"));
    // The maximum sent is 9 of the 10, the limit with the subscription and not the 7 without it,
    // so 1 fig stays.
    EXPECT_EQ(PlayerTest::Count("fig"), 1);
    EXPECT_EQ(Row(1).CurrentMode(), Mode::Selected);
    EXPECT_FALSE(FindWidget("Fair/unload"));
    // Once its goods are on sale, a tap on the row must not bring up the storage again.
    Touch(Row(1).GetObject());
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UINewFestivalInterface"));

    EXPECT_EQ(TextOf("Fair/action/cost/amount"), "3");
    Touch(WidgetAt("Fair/action"));
    RunFor(1);
    // 100 gems less the 3 shown on the button, which is the trader's sellSpeedUpPrice.
    EXPECT_EQ(PlayerTest::Count("gems"), 97);
    EXPECT_EQ(Row(1).CurrentMode(), Mode::Ready);
    Touch(Row(1).GetObject());
    EXPECT_EQ(Row(1).CurrentMode(), Mode::Empty);
    EXPECT_EQ(PlayerTest::Count("coins"), 1081);
}

TEST_F(TraderWindow, LoadedGoodsFollowWhatThePlayerStillHasAndMayBeTakenBack) {
    Trader("market");
    Start();
    EntityTrader& market = Opened("market");
    Give("fig", 7);
    Give("nut", 2);
    market.SellingLoad(0, Stack("fig", 7));
    market.SellingLoad(1, Stack("nut", 2));
    // Loading doesn't take goods from the player, so they can still be spent elsewhere: 7 loaded
    // less 4 gone leaves 3 in the slot.
    Take("fig", 4);
    Open(market, true);
    EXPECT_THAT(Slots(market), ElementsAre("3 fig", "2 nut", "-", "-"));
    Take("fig", 3);
    Window().Refresh(true);
    // Slot 0 is emptied, but the nuts keep index 1: slots don't close up.
    EXPECT_THAT(Slots(market), ElementsAre("-", "2 nut", "-", "-"));
    Touch(WidgetAt("Fair/unload"));
    EXPECT_THAT(market.GetItemsSelling(), IsEmpty());
    EXPECT_EQ(PlayerTest::Count("nut"), 2);
}

TEST_F(TraderWindow, TheHourBringsItsStockAtOnceAndTheNextSaveKeepsWhatWasPaidForSince) {
    Trader("market", R"("RestockHours": [15])");
    Start();
    EntityTrader& market = Opened("market");
    market.Buy(market.Items()[0], false, nullptr);
    // Stops three seconds before three hours are over. Open uses 1.5 of them, so the old stock
    // still shows, and the next 5 seconds cross the hour while the window is open.
    Skip(3 * 3600 - 3);
    Me().Save();
    Open(market);
    EXPECT_EQ(Row(0).CurrentMode(), Mode::Sold);
    RunFor(5);
    EXPECT_EQ(Row(0).CurrentMode(), Mode::Buy);
    EXPECT_TRUE(Row(0).MyItem().IsSameStack(market.Items()[0]));
    // An open window that nothing happens to must not allocate in its frames.
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);

    Touch(WidgetAt("Fair/action"));
    EXPECT_EQ(PlayerTest::Count("gems"), 95);
    // A copy, so that it can be compared with whatever stands in that place after the save.
    const Item paidFor = market.Items()[0];
    Me().Save();
    RunFor(0.1);
    EXPECT_TRUE(paidFor.IsSameStack(market.Items()[0]));
}

TEST_F(TraderWindow, WhileThePackIsAwayTheProgressWindowTakesItsPlace) {
    // At 0.01 a second the 9 units of the way take about 900 seconds, so the van can't come home
    // by itself during the test.
    Trader("market", R"("WaitTime": "300", "sellSpeedUpPrice": 1)", R"({ "children": [
        { "name": "van", "parts": [{ "is": "Vehicle", "PathIn": "#way", "SpeedNormal": 0.01 }] },
        { "name": "way", "parts": ["BezierPath"], "children": [{ "position": [9, 0, 0] }, { "position": [0, 0, 0] }] } ] })");
    Start();
    EntityTrader& market = Opened("market");
    auto& van = *market.GetViewComponentInChildren<Vehicle>();
    van.SummonInstant();
    Give("fig", 2);
    Open(market, true);
    market.SellingLoad(0, Stack("fig", 2));
    // The goods were loaded behind the open window's back; the refresh lets it offer its action
    // for them.
    Window().Refresh(true);
    Touch(WidgetAt("Fair/action"));
    // The trader's own window refuses, and the progress window is opened in its place.
    EXPECT_FALSE(Open(market));
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIProgressInterface"));
    // Without the gems the bank opens, which another window would close.
    Take("gems", 100);
    Touch(WidgetAt("Progress/one"));
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    Give("gems", 100);
    Open(market);
    // Sped up, the goods are sold, but the van is still on its way: nobody may pay for that.
    Touch(WidgetAt("Progress/one"));
    RunFor(1);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UINewFestivalInterface"));
    EXPECT_FALSE(FindWidget("Fair/action"));
    // The van is put home and its return reported by hand; only then can the row become ready for
    // collecting.
    van.SummonInstant();
    market.OnReturn();
    RunFor(1);
    EXPECT_EQ(Row(0).CurrentMode(), Mode::Ready);
}

TEST_F(TraderWindow, WhileItIsOpenItsWordsFollowTheLanguage) {
    Trader("market");
    Start();
    Open(Opened("market"), true);
    // The window stays open through the switch, so its texts have to be replaced in place, both in
    // the title and in the rows.
    Language::SwitchLanguage(LanguageCode::RU);
    RunFor(0.1);
    EXPECT_EQ(TextOf("Fair/title"), "Ваш товар");
    EXPECT_EQ(TextOf("Fair/Row:1/bottom"), "Добавить");
}

TEST_F(TraderWindow, ItOpensForNobodyButATrader) {
    Trader("market");
    Start();
    // The manager can open a window by its type alone, which gives this one no trader to show.
    EXPECT_FALSE(GUIManager::OpenWindow<UINewFestivalInterface>()->IsOpened());
    EXPECT_FALSE(Window().Open(nullptr));
    EXPECT_TRUE(TookOneError("Trader is not set"));
}

TEST_F(TraderWindow, StepsWaitForAPurchaseSpeakThroughTheKeeperAndLightFireworks) {
    Trader("market");
    Start();
    EntityTrader& market = Opened("market");
    RunFor(5);
    // The second step holds the script until something is bought, so the keeper's words can't
    // appear before the tap on row 0.
    auto& script = Build<Tutorial>(R"({ "tutorial": {}, "children": [
        { "tutorialActionSetTarget": { "kinds": ["market"] } }, { "tutorialConditionTraderBought": {} },
        { "tutorialActionUIFestivalSetText": { "Text": "sold", "Image": "coins" } },
        { "tutorialActionPlayFireworks": {} }, { "tutorialActionPause": {} }] })");
    script.Begin();
    Open(market);
    EXPECT_TRUE(FindWidget("Fair/request"));
    Touch(Row(0).GetObject());
    EXPECT_EQ(TextOf("Fair/speech/words"), "Sold");
    EXPECT_TRUE(FindWidget("Fair/speech/icon") && !FindWidget("Fair/request"));
    // A refresh must not bring the request back over the speech; closing and opening the window
    // does.
    Window().Refresh(false);
    EXPECT_FALSE(FindWidget("Fair/request"));
    Window().Close();
    RunFor(1);
    Open(market);
    EXPECT_TRUE(FindWidget("Fair/request"));
}

TEST_F(TraderWindow, FireworksWaitUntilTheGoodsAreSoldThoughTheVehicleIsBack) {
    Trader("market", R"("WaitTime": "300", "SellAsPack": false)", R"({ "parts": ["EntityTraderView"], "children": [
        { "name": "van", "parts": [{ "is": "Vehicle", "PathIn": "#way", "SpeedNormal": 20 }] },
        { "name": "way", "parts": ["BezierPath"], "children": [{ "position": [9, 0, 0] }, { "position": [0, 0, 0] }] } ] })");
    Start();
    EntityTrader& market = Opened("market");
    ASSERT_TRUE(RunUntil([&] { return market.IsAvailable(); }));
    // Longer than the 8.5 seconds after which a show is over in the next test, so fireworks from
    // the first arrival can't be mistaken for those of the sale.
    RunFor(12);
    Give("fig", 2);
    market.SellingLoad(0, Stack("fig", 2));
    // Loading a slot sends the vehicle off at once, as this trader doesn't sell as a pack. It is
    // back long before the 300 seconds of the sale are over.
    ASSERT_FALSE(market.IsAvailable());
    ASSERT_TRUE(RunUntil([&] { return market.IsAvailable(); }));
    RunFor(0.5);
    EXPECT_FALSE(FindWidget("Fireworks"));
    Skip(300);
    RunFor(2.5);
    EXPECT_TRUE(FindWidget("Fireworks"));
}

TEST_F(TraderWindow, FireworksAreReusedAndASecondShowMayBeginDuringTheFirst) {
    Start();
    FestivalFireworks::Play();
    EXPECT_FALSE(FindWidget("Fireworks"));
    RunFor(5);
    FestivalFireworks::Play();
    SceneObject& show = WidgetAt("Fireworks");
    RunFor(8.5);
    EXPECT_FALSE(FindWidget("Fireworks"));
    // The show is hidden when it ends, not destroyed, so the reference stays good and its children
    // can be counted again after later shows.
    const size_t made = show.Children().size();
    FestivalFireworks::Play();
    RunFor(1);
    FestivalFireworks::Play();
    // 7.4 seconds after the first call but 6.4 after the second, which keeps the show up; 2
    // seconds later it is over.
    RunFor(6.4);
    EXPECT_TRUE(FindWidget("Fireworks"));
    RunFor(2);
    EXPECT_FALSE(FindWidget("Fireworks"));
    EXPECT_EQ(show.Children().size(), made);
}

}
