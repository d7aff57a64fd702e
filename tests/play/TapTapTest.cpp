/*
 * Tests the panel in which magic is spent tap by tap to shorten a running job: what a tap takes
 * off, how gems or a video refill the stock, which job comes next, and when a gift shows the panel
 * by itself. Many tests plant a bush or two with Grow, open the panel through the progress window
 * with CallFairy, and then read the job's end, the item counts and the open windows. The stock is
 * shared by all jobs and starts full at 30, so the expected counts are 30 less the taps that were
 * paid.
 */
#include "PlayTest.h"
#include "economy/experience/PlayerExperience.h"

#include "economy/pricing/GamePricing.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/producers/EntityYard.h"
#include "side_features/interiors/InteriorController.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "support/TestInterface.h"
#include "support/TestVideos.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/tap_tap/UITapTapPanel.h"

using testing::ElementsAre;
using testing::IsEmpty;
using TestInterface::OpenWindows;

namespace {

class TapTap : public PlayTest {
protected:
    static int MagicId() { return ItemData::FindAsset("tap_magic")->id; }
    // Writes the count itself, to prepare a test. Receive goes through AddItem instead, as a gift
    // does, and there the cap holds: 33 received by an empty stock leave 30.
    static void SetMagic(double count) { PlayerItems::Current()->GetItem(MagicId()).SetCount(count); }
    static void Receive(std::string_view item, double count) {
        PlayerItems::Current()->AddItem(ItemData::FindAsset(item)->id, count, nullptr, ProcessMethod::NoCheck);
    }
    // Its job takes five minutes, and a tap sixteen seconds off that.
    static EntityPlant& Grow(float x) {
        // The cast to a reference throws if the kind is no EntityPlant, so a wrong kind ends the
        // test here.
        EntityBase* bush = EntityBase::Create(&Kind("blueberry_bush"), {x, 0, -13.5f});
        RunFor(0.2);
        return dynamic_cast<EntityPlant&>(*bush);
    }
    void CallFairy(const EntityBase& busy) {
        TapOn(busy);
        Play("tap Progress/wand\nwait 0.5");
    }
};

}

TEST_F(TapTap, TapsShortenAJobUntilTheStockIsEmptyAndARefillTopsItUp) {
    Launch(6);
    AdMediation::Current = nullptr;  // a video would take the purchase's place
    EXPECT_EQ(Count("tap_magic"), 30);
    SetMagic(2);
    EntityPlant& bush = Grow(7.5f);
    CallFairy(bush);
    const int64_t end = bush.Jobs()->GetCurrentJob()->endingTime;
    for (int tap = 0; tap < 2; ++tap) TapWidget("TapTap/tap");
    // Two taps of sixteen seconds each.
    EXPECT_EQ(bush.Jobs()->GetCurrentJob()->endingTime, end - 32);
    // For a while after the last magic neither button is there, so that quick taps don't buy a
    // refill by mistake. After 1.8 seconds there is still none, and 0.4 later the refill stands
    // ready.
    RunFor(1.8);
    EXPECT_FALSE(FindWidget("TapTap/tap") || FindWidget("TapTap/buy"));
    EXPECT_EQ(WidgetAt<Image>("TapTap/stock/fill").GetColor(), Color::White) << "the flash is over";
    RunFor(0.4);

    const double gems = Count("gems");
    TapWidget("TapTap/buy");
    EXPECT_EQ(Count("tap_magic"), 30);
    EXPECT_EQ(Count("gems"), gems - 3);
    EXPECT_TRUE(FindWidget("TapTap/tap") && FindWidget("TapTap/full"));
}

TEST_F(TapTap, TappingAJobAwayCostsFewerGemsThanFinishingIt) {
    constexpr double gemsForATap = 3.0 / 30;
    Launch(6);
    for (std::string_view name : {"blueberry_bush", "field", "cottage"})
        for (int seconds = 30; seconds <= 86400; seconds += 30) {
            // A begun tap costs a whole one, hence the rounding up. A bush's 300 seconds at 16 a
            // tap make 18.75, so 19 taps or 1.9 gems, since 30 magic cost 3 gems. The assertion
            // stops at the first failure, as there are 2880 lengths for each kind.
            const double taps = std::ceil(double(seconds) / GamePricing::TapSpeedUpTime(seconds, &Kind(name)));
            ASSERT_LT(taps * gemsForATap, GamePricing::SpeedUpPrice(seconds, &Kind(name))) << name << " " << seconds;
        }
}

TEST_F(TapTap, OnlyAWatchedVideoRefillsAndOnlyUpToTheCap) {
    Launch(6);
    TestVideos videos(2);
    videos.Load();
    SetMagic(0);
    CallFairy(Grow(7.5f));
    TapWidget("TapTap/video");
    EXPECT_EQ(videos.PlayingTag(), "tap-tap");
    // Broken off early, the video brings a message and no magic.
    videos.End(false);
    EXPECT_TRUE(SoaringText::Instance()->IsActive());
    EXPECT_EQ(Count("tap_magic"), 0);
    TapWidget("TapTap/video");
    // These four arrive while the video plays. A refill that added a full 30 would now give 34,
    // but it tops the stock up to 30.
    Receive("tap_magic", 4);
    videos.End(true);
    EXPECT_EQ(Count("tap_magic"), 30);
}

TEST_F(TapTap, TheTapThatEndsAJobTurnsToTheNextAndAfterTheLastThePanelLeaves) {
    Launch(6);
    EntityPlant &first = Grow(7.5f), &second = Grow(9.5f);
    CallFairy(first);
    // Leaves two seconds, less than a tap takes off, so the next one ends the job.
    first.Jobs()->SpeedUpSeconds(first.Jobs()->Timer() - 2);
    TapWidget("TapTap/tap");
    RunFor(1);
    EXPECT_TRUE(first.GotDrop());
    EXPECT_THAT(UITapTapPanel::Find()->GetTargets(), ElementsAre(&second));
    EXPECT_TRUE(FindWidget("Progress"));

    second.Jobs()->SpeedUpSeconds(second.Jobs()->Timer() - 2);
    TapWidget("TapTap/tap");
    RunFor(1);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_EQ(Count("tap_magic"), 28);
}

TEST_F(TapTap, QuickTapsGoOnToTheNextJobAndEndWithTheLast) {
    Launch(6);
    EntityPlant &first = Grow(7.5f), &second = Grow(9.5f);
    CallFairy(first);
    // Twenty seconds take two taps of sixteen, so four of the six taps below cost magic and the
    // other two cost nothing.
    for (EntityPlant* bush : {&first, &second}) bush->Jobs()->SpeedUpSeconds(bush->Jobs()->Timer() - 20);
    // The place is kept, because the taps must go on there like a finger's, whether or not the
    // button still stands there.
    const Vector2 button = CenterOf("TapTap/tap");
    for (int tap = 0; tap < 6; ++tap) Play(Format("tap {0} {1}\nwait 0.1", button.x, button.y));
    EXPECT_TRUE(first.GotDrop() && second.GotDrop());
    EXPECT_EQ(Count("tap_magic"), 26) << "two for each";
    RunFor(1);
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

// With another job to turn to, the refill stands there sooner.
TEST_F(TapTap, QuickTapsBeyondTheLastMagicRefillNothing) {
    Launch(6);
    EntityPlant &first = Grow(7.5f), &second = Grow(9.5f);
    TestVideos videos(2);
    // In the first round the two magic just end the first bush's twenty seconds, and the panel
    // turns to the second with an empty stock. In the second round it is called from the second
    // bush, whose job is far too long for two taps.
    for (bool byVideo : {true, false}) {
        SCOPED_TRACE(byVideo);
        if (byVideo) videos.Load();
        else AdMediation::Current = nullptr;
        SetMagic(2);
        if (first.Jobs()->GotJob()) first.Jobs()->SpeedUpSeconds(first.Jobs()->Timer() - 20);
        CallFairy(byVideo ? first : second);
        const double gems = Count("gems");
        const Vector2 button = CenterOf("TapTap/tap");
        // Five seconds of tapping at one place must start no video and cost no gems. After a
        // second without a touch, the same place does refill.
        for (int tap = 0; tap < 25; ++tap) Play(Format("tap {0} {1}\nwait 0.2", button.x, button.y));
        EXPECT_EQ(videos.PlayingTag(), "");
        EXPECT_EQ(Count("gems"), gems);
        EXPECT_EQ(Count("tap_magic"), 0);
        RunFor(1);
        Play(Format("tap {0} {1}\nwait 0.5", button.x, button.y));
        EXPECT_TRUE(byVideo ? videos.PlayingTag() == "tap-tap" : Count("gems") < gems);
        if (byVideo) videos.End(false);
    }
}

TEST_F(TapTap, BesideAnAnimalsSheetTheProgressWindowKeepsItsButtons) {
    Launch(6);
    int fed = 0;
    for (Vector2Int screen : {Vector2Int(900, 1600), Vector2Int(1200, 900)}) {
        SCOPED_TRACE(screen.x);
        Screen::SetSize(screen);
        Tidy();
        // Each round takes a cow that has not been fed yet. The index is read before the increment
        // and the script's number after it, so Units()[0] is cow:1.
        const ComponentJobQueueData& cow = *Yard("cow_pasture").Units()[size_t(fed++)]->Jobs();
        Play(Format("look cow\nwait 1\ntap cow:{0}\nwait 1\n"
                    "down FeedAnimal/milk\nwait 0.2\nmove cow:{0}\nwait 0.3\nup\nwait 1\n"
                    "tap cow_pasture\nwait 1.5\ntap Progress/wand\nwait 1",
                    fed));
        ASSERT_TRUE(cow.GotJob());
        EXPECT_THAT(OpenWindows(), ElementsAre("UIFeedAnimalInterface", "UIProgressInterface", "UITapTapPanel"));
        // The sheet and the panel are both open as well, and still this button must receive the
        // tap and end the cow's job.
        Play("tap Progress/one\nwait 1");
        EXPECT_TRUE(cow.GotDrop());
    }
}

TEST_F(TapTap, WhileItsQueueHasNoJobThereIsNothingToTap) {
    Launch(6);
    ComponentJobQueueData& queue = *Grow(7.5f).Jobs();
    UITapTapPanel::Find()->Open();
    // Bound to the queue directly, the panel stays open when the queue runs empty. The tap button
    // goes with the job and comes back with a new one, without another Init.
    UITapTapPanel::Find()->Init(&queue);
    queue.DoCurrentJob();
    EXPECT_FALSE(FindWidget("TapTap/tap"));
    queue.AddJob(100);
    EXPECT_TRUE(FindWidget("TapTap/tap"));
}

TEST_F(TapTap, AGiftFromARoomIsReadOverTheListOfRooms) {
    Screen::SetSize({900, 1600});
    Launch(8);
    Play("tap MainDisplay/rooms\nwait 1");
    SetMagic(5);
    Receive("tap_magic", 4);
    RunFor(0.7);
    // A panel can be open and still lie beneath the list, so the test asks what a finger would hit
    // at that place.
    const SceneObject* seen = EventSystem::Current()->ObjectAt(CenterOf("TapTap/about"));
    EXPECT_TRUE(seen && seen->IsChildOf(UITapTapPanel::Find()->GetObject()));
}

TEST_F(TapTap, AGiftShowsThePanelForAMomentAlsoBelowItsLevel) {
    Launch(5);
    TapOn(Grow(7.5f));
    EXPECT_FALSE(FindWidget("Progress/wand"));
    Receive("tap_magic", 33);
    RunFor(2.9);
    EXPECT_THAT(OpenWindows(), ElementsAre("UIProgressInterface", "UITapTapPanel"));
    EXPECT_EQ(Count("tap_magic"), 30);
    RunFor(2.5);  // its time starts anew when the last piece has arrived
    EXPECT_THAT(OpenWindows(), ElementsAre("UIProgressInterface"));

    Tidy();
    SetMagic(0);
    Receive("experience", PlayerExperience::MaxExp());
    ASSERT_TRUE(RunUntil([] { return FindWidget("LevelUp"); }));
    EXPECT_FALSE(UITapTapPanel::Find()->IsOpened()) << "the level's gifts fly out when its window closes";
    Receive("tap_magic", 33);
    EXPECT_EQ(Count("tap_magic"), 30);
    EXPECT_TRUE(UITapTapPanel::Find()->IsOpened());
    // A tap beside the panel closes it at once, before its time is over.
    Tap({20, 450});
    EXPECT_FALSE(UITapTapPanel::Find()->IsOpened());
}

// As her quest asks.
TEST_F(TapTap, SheIsCalledFromAFieldWhileOthersGrow) {
    Launch(6);
    const auto fields = PlayerEntities::Current()->GetEntities(&Kind("field"));
    for (EntityBase* field : fields) {
        auto& queue = *field->GetData<ComponentJobQueueData>();
        // Whatever a field held at the start goes first, so that each has just its corn.
        queue.ClearJobs(), queue.ClearDrop();
        queue.AddJob(ItemData::FindAsset("corn"));
    }
    CallFairy(**fields.begin());
    TapWidget("TapTap/tap");
    EXPECT_EQ(Count("tap_magic"), 29);
}

TEST_F(TapTap, AGiftGivesWayToTheWindowThatOpensNext) {
    Launch(6);
    SetMagic(5);
    Receive("tap_magic", 4);
    RunFor(0.7);
    ASSERT_THAT(OpenWindows(), ElementsAre("UITapTapPanel"));
    Play("tap MainDisplay/shop\nwait 0.7");
    EXPECT_THAT(OpenWindows(), ElementsAre("ShopWindow"));
}

TEST_F(TapTap, WhatIsInABoxShowsThePanelOnceItFliesOut) {
    Launch(6);
    SetMagic(5);
    const ItemList reward{Item(MagicId(), 10)};
    // The stock already has the ten when the box opens, but Hidden keeps them from being shown.
    // The panel appears after the box has closed and counts up to 5 + 10.
    PlayerItems::Current()->AddItems(reward, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    InteriorController::OnCollectReward(reward, {});
    RunFor(1);
    EXPECT_THAT(OpenWindows(), ElementsAre("UILootbox"));
    Play("back\nwait 1");
    EXPECT_THAT(OpenWindows(), ElementsAre("UITapTapPanel"));
    RunFor(2);
    EXPECT_EQ(TextOf("TapTap/stock/label"), "15 / 30");
}
