/*
 * Taps twice in quick succession, or just as something new appears, and checks that gems and coins
 * are spent once or not at all. Positions are worked out beforehand and tapped blindly, because
 * the danger lies in what has come up under the finger meanwhile. Two tests cover the opposite: a
 * second touch that drags still moves the map, and rewards may be claimed in a quick row.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/Clock.h"
#include "engine/system/Screen.h"
#include "entities/producers/EntityProducer.h"
#include "game_economy/trader/EntityTrader.h"
#include "game_steps/achievements/AchievementManager.h"
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "support/TestInterface.h"

namespace {

struct DoubleTap : PlayTest {
    // Without a look at what is there.
    static void TapAtOnce(Vector2 point) { Play(Format("tap {0} {1}", point.x, point.y)); }
    // What the first tap has brought up under the finger costs gems, too.
    static void ExpectPaidOnce(std::string_view button) {
        // Taken once for both taps, since the first may move the button or put another in its
        // place.
        const Vector2 point = CenterOf(button);
        const double gems = Count("gems");
        TapAtOnce(point);
        const double left = Count("gems");
        EXPECT_LT(left, gems) << button;
        TapAtOnce(point);
        EXPECT_EQ(Count("gems"), left) << button;
        // Another second, so that a payment that comes late is noticed too.
        RunFor(1);
        EXPECT_EQ(Count("gems"), left) << button;
    }
};

TEST_F(DoubleTap, LeavesAloneWhatItsFirstTapHasOpened) {
    Launch(8);
    PlayerItems& items = *PlayerItems::Current();
    PlayerItems::Storage& barn = items.GetStorage("storage");
    // Without materials, extending the barn leads to a dialog. The bread then takes the room that
    // is left, so that tapping the bakery brings a dialog as well.
    for (const Item& material : barn.UpgradePrice()) items.GetItem(material.Id()).SetCount(0);
    const int bread = ItemData::FindAsset("bread")->id;
    items.AddItem(bread, barn.Room(), nullptr, ProcessMethod::NoCheck);
    const double gems = Count("gems"), coins = Count("coins");

    // Each case names a script to play first, which may be empty, then what is tapped and the one
    // window that must be open afterwards.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"", "MainDisplay/settings", "UISettingsInterface"},
        {"", "MainDisplay/gems/more", "UIBank"},
        {"", "MainDisplay/storage", "UIStorage"},
        {"", "MainDisplay/shop", "ShopWindow"},
        {"tap MainDisplay/storage\nwait 1", "Storage/extend", "UIDialog"},
        {"look bakery\nwait 1", "bakery", "UIDialog"}};
    for (Vector2Int screen : {Vector2Int(1600, 900), Vector2Int(900, 1600)}) {
        Screen::SetSize(screen);
        for (const auto& [before, tapped, window] : cases) {
            SCOPED_TRACE(Format("{0} at {1}", tapped, screen.x));
            Tidy();
            Play(before);
            // Looked up after the screen has its new size and the first script has run, as both
            // change where things are.
            const Vector2 point = NamedThings::OnScreen(tapped).value();
            TapAtOnce(point);
            TapAtOnce(point);
            RunFor(1);
            EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre(window));
        }
    }
    // Covers all twelve rounds, six cases on two screens: no second tap may have bought a thing.
    EXPECT_EQ(Count("gems"), gems);
    EXPECT_EQ(Count("coins"), coins);
}

TEST_F(DoubleTap, IsNoneWhereTheSecondTouchScrollsTheMap) {
    Launch(6);
    Play("tap MainDisplay/settings\nwait 1");
    // The second touch starts on the cross as well but travels 300 by 200 points, so it is a drag
    // and has to reach the map behind the closed window.
    const Vector2 cross = CenterOf("Settings/close"), end = cross - Vector2(300, 200);
    const Vector3 before = GameCamera::Instance()->GetObject().Position();
    TapAtOnce(cross);
    Play(Format("drag {0} {1} {2} {3}\nwait 1", cross.x, cross.y, end.x, end.y));
    EXPECT_GT(glm::distance(GameCamera::Instance()->GetObject().Position(), before), 3);
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());
}

TEST_F(DoubleTap, EndsOneJobOfAFactoryAndOneCrop) {
    Launch(6);
    // Two loaves are queued, so when the first has been paid for, the second is there to be sped
    // up by mistake.
    Play(
        "tap bakery\nwait 3\ntap bakery\nwait 1\ndrag Factory/bread bakery\nwait 1\ndrag Factory/bread bakery\nwait 1");
    ExpectPaidOnce("Factory/places/buy");
    ExpectPaidOnce("Factory/speedUp");
    Tidy();
    // Harvests and sows again, so that the field tapped next is growing and has time left to pay
    // for.
    Harvest();
    Sow("wheat", All("field"));
    Play("tap field\nwait 1");
    ExpectPaidOnce("Progress/one");
}

// Here one tap is enough: the finger was on its way already.
TEST_F(DoubleTap, PaysForNothingThatHasJustComeByItself) {
    Launch(3);
    Play("tap bakery\nwait 3\ntap bakery\nwait 1\ndrag Factory/bread bakery\nwait 1\ndrag Factory/bread bakery");
    const double gems = Count("gems");
    const auto* queue = The("bakery").GetData<ComponentJobQueueData>();
    const Vector2 speedUp = CenterOf("Factory/speedUp");
    // Leaves one second and lets the first loaf finish by itself. The speed-up button, still in
    // the same place, now belongs to the second loaf.
    Clock::Skip(queue->Timer() - 1);
    ASSERT_TRUE(RunUntil([&] { return queue->GetJobs().size() == 1; }));
    RunFor(0.1);
    TapAtOnce(speedUp);
    EXPECT_EQ(Count("gems"), gems) << "the next loaf's";
    // The tap 0.1 seconds after the change was ignored. Another 0.6 seconds later the player has
    // had time to see the new loaf, and the tap counts.
    RunFor(0.6);
    TapAtOnce(speedUp);
    EXPECT_LT(Count("gems"), gems);
    Tidy();

    Play("look cow_pasture\nwait 1\ntap cow_pasture\nwait 1\n"
         "down FeedAnimal/milk\nwait 0.2\nmove cow:1\nwait 0.3\nmove cow:2\nwait 0.3\nup\nwait 0.4");
    const double left = Count("gems");
    TapAtOnce(CenterOf("Progress/one"));
    EXPECT_EQ(Count("gems"), left) << "beside the cows that eat";
}

// The second tap was meant for something else than the first.
TEST_F(DoubleTap, PaysForNothingThatTheFirstHasBroughtUpWhereTheSecondGoes) {
    Launch(8);
    PlayerItems& items = *PlayerItems::Current();
    PlayerItems::Storage& barn = items.GetStorage("storage");
    // The stock now covers the upgrade's price exactly. Room() is read after that, so the bread
    // fills whatever the materials leave free.
    for (const Item& price : barn.UpgradePrice()) items.GetItem(price.Id()).SetCount(price.Count());
    items.AddItem(ItemData::FindAsset("bread")->id, barn.Room(), nullptr, ProcessMethod::NoCheck);

    constexpr Vector2Int wide(1600, 900), upright(900, 1600);
    // Each case gives the screen, the taps that lead to a window, a button in it that costs
    // something, and the seconds from which the moment of the early tap is worked out.
    const std::tuple<Vector2Int, const char*, const char*, float> cases[] = {
        {wide, "look @0,-5\nwait 1\ntap feed_mill\nwait 1\ntap dairy", "Factory/places/buy", 0.45f},
        {upright, "look @0,-5\nwait 1\ntap dairy\nwait 1\ntap feed_mill", "Factory/places/buy", 0.45f},
        {upright, "look market\nwait 1\ntap market", "Fair/more", 1},
        {wide, "look bakery\nwait 1\ntap bakery", "Dialog/buttons", 0.9f}};
    // One sum serves for buttons that cost gems and for those that cost coins.
    auto purse = [] { return Count("gems") + Count("coins"); };
    for (const auto& [screen, taps, button, seconds] : cases) {
        SCOPED_TRACE(taps);
        Screen::SetSize(screen);
        Tidy();
        // A rehearsal: it shows where the button will stand. Then everything is closed and the
        // same taps are played again for the real check.
        Play(Format("{0}\nwait 2", taps));
        const Vector2 point = CenterOf(button);
        Tidy();
        const double before = purse();
        Play(taps);
        // In the first case the tap comes 0.3 seconds after the script, 0.45 - 0.15, and must be
        // ignored. The next one follows 0.6 seconds later, at 0.9, and must cost something.
        RunFor(seconds - 0.15f);
        TapAtOnce(point);
        EXPECT_EQ(purse(), before);
        RunFor(0.6f);
        TapAtOnce(point);
        EXPECT_LT(purse(), before);
    }
}

TEST_F(DoubleTap, RenewsTheMarketsStockOnceAndBuysNothingWithANewPlace) {
    Launch(6);
    Play("look market\nwait 1\ntap market\nwait 2");
    ExpectPaidOnce("Fair/action");
    const double coins = Count("coins");
    // The row after the last item sells a further place: with 8 items it is Row:9. An item may
    // then appear under the finger, and the unchanged coins show that the second tap didn't buy
    // it.
    ExpectPaidOnce(Format("Fair/Row:{0}", PlayerEntities::Current()->GetEntity<EntityTrader>()->Items().size() + 1));
    EXPECT_EQ(Count("coins"), coins);
}

TEST_F(DoubleTap, TakesOneRewardAfterTheOther) {
    Launch(12);
    const auto& all = AchievementManager::Current()->Achivements();
    for (Achievement* achievement : all) achievement->progress = 1'000'000;
    // Adds up over all achievements, because a claim may bring another one under the button.
    auto claimed = [&] {
        int rungs = 0;
        for (const Achievement* achievement : all) rungs += achievement->ClaimedRungs();
        return rungs;
    };
    Play("look manor\nwait 1\ntap manor\nwait 2");
    const Vector2 button = CenterOf("face/claim");
    // Taps 0.1 seconds apart must each claim one reward. Nothing is spent here, so none of them
    // may be swallowed as a double tap.
    for (int tap = 0; tap < 5; ++tap) Play(Format("tap {0} {1}\nwait 0.1", button.x, button.y));
    EXPECT_EQ(claimed(), 5);
}

}
