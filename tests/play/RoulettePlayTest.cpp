/*
 * Plays the fortune wheel from tap to prize: turned for a chip, for a video or for gems, mended
 * first at level 10, and opened by a tap on a strolling Bigfoot. A test launches a farm, sends
 * commands as a player would, lets game time run, and then looks at open windows and item counts.
 * Spin gives back the prize with the count held before it, and the later sums are built on that
 * pair, so it has to run before the prize is taken.
 */
#include "camera/bubbles/BubbleNode.h"
#include "core/language/Language.h"
#include "entities/characters/EntityBigfoot.h"
#include "entities/producers/EntityProducer.h"
#include "entities/repair/ComponentRepairableData.h"
#include "play/PlayTest.h"
#include "services/ads/AdMediation.h"
#include "services/ads/AdsVostek.h"
#include "side_features/roulette/EntityCasino.h"
#include "side_features/roulette/EntityCasinoView.h"
#include "side_features/roulette/UIRoulette.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "town/life/CitizenSpawner.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class RoulettePlay : public PlayTest {
protected:
    static EntityCasino& Wheel() { return *EntityCasino::Of(Player::Current()); }
    // Read anew from the current player's items at each call, so it stays right after LeaveFor.
    static double Owned(const Item& prize) { return PlayerItems::Current()->ItemCount(prize.Id()); }
    // What was won, and how much of it he had before.
    static std::pair<Item, double> Spin() {
        // The roulette window must be open already. The roll counts as done once the wheel has a
        // CurrentReward, which may take up to 20.
        Play("tap Roulette/roll");
        EXPECT_TRUE(RunUntil([] { return bool(Wheel().CurrentReward); }, 20));
        RunFor(1);
        // A copy of the prize, for the wheel's own may change once it is taken. The count is read
        // while the prize still waits, so it is the count without it.
        return {Wheel().CurrentReward.Clone(), Owned(Wheel().CurrentReward)};
    }
};

}

TEST_F(RoulettePlay, AChipTurnsTheWheelAndAVideoDoublesThePrize) {
    Launch(11);
    Play("look fortune_wheel\ngive chip 2\ntap fortune_wheel\nwait 1");
    {
        // The first of the two chips. Even the plain take pays double: a prize of 5 adds 10.
        const auto [won, before] = Spin();
        Play("tap Roulette/take\nwait 1");
        EXPECT_EQ(Owned(won), before + 2 * won.Count());
        EXPECT_EQ(Count("chip"), 1);
    }
    {
        // The second chip. The video doubles once more, so the same prize of 5 would add 20.
        const auto [won, before] = Spin();
        Play("tap Roulette/double\nwait 7");
        EXPECT_EQ(Owned(won), before + 4 * won.Count());
        EXPECT_EQ(Count("chip"), 0);
        RunFor(5);  // the prizes show themselves
        EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    }

    // Without a chip, a video brings one.
    const int videos = AdsVostek::GetLeftCount("casino");
    Play("tap fortune_wheel\nwait 1");
    // Both places take the same number: with 3 left, the text must read 3/3.
    EXPECT_EQ(TextOf("Roulette/videos"), Format("{0}/{0}", videos));
    // The video is closed after 1, before it has run to its end, so the wheel must not turn.
    Play("tap Roulette/roll\nwait 1\ntap TestAds/video/close\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty()) << "it was skipped";
    Play("tap fortune_wheel\nwait 1");
    const auto [won, before] = Spin();
    // Two videos were begun, but the skipped one must not count: of 3 left, 2 remain.
    EXPECT_EQ(AdsVostek::GetLeftCount("casino"), videos - 1);
    // He leaves with the prize still on the wheel. It must be neither paid out behind his back nor
    // lost: after a day the count is as before, and the window offers it again.
    LeaveFor(24 * 3600);
    EXPECT_EQ(Owned(won), before);
    Play("look fortune_wheel\ntap fortune_wheel\nwait 1\ntap Roulette/take\nwait 1");
    EXPECT_EQ(Owned(won), before + 2 * won.Count());
    EXPECT_EQ(Count("chip"), 0);
}

TEST_F(RoulettePlay, WithoutAVideoTheChipIsBoughtAndTheWheelTurnsAtOnce) {
    Launch(11);
    // With no source of videos, the roll has to offer the chip for gems in a dialog. This must
    // follow Launch's setup and come before the first tap on the wheel.
    AdMediation::Current = nullptr;
    const double gems = Count("gems");
    Play("look fortune_wheel\ntap fortune_wheel\nwait 1\ntap Roulette/roll\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIDialog"));
    // Refusing costs nothing, and it leaves no window behind, the roulette included.
    Play("tap Dialog/close\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_EQ(Count("gems"), gems);

    Play("tap fortune_wheel\nwait 1\ntap Roulette/roll\nwait 1\ntap Dialog/buttons\nwait 1");
    // Just the fall is checked, not its size, so another price doesn't break the test.
    EXPECT_LT(Count("gems"), gems);
    // The purchase itself starts the roll; there is no second tap on the button.
    EXPECT_EQ(GUIManager::GetWindow<UIRoulette>()->State(), UIRoulette::RouletteState::Rolling);
}

TEST_F(RoulettePlay, TheWheelIsMendedAtLevel10AndItsBubbleTellsOfAChip) {
    Launch(10);
    AdMediation::Current = nullptr;
    // Looks the view up at each call, so that none is held across the repair.
    auto bubbleIsSeen = [] {
        return Wheel().GetViewComponentInChildren<EntityCasinoView>()->BubbleNode()->GetObject().IsActive();
    };
    EXPECT_FALSE(bubbleIsSeen());
    // He has a chip now, but the dialog's button merely starts the repair, and a wheel in repair
    // must not show its bubble.
    Play("give chip 1\nlook fortune_wheel\ntap fortune_wheel\nwait 1\ntap Dialog/buttons\nwait 1");
    EXPECT_FALSE(bubbleIsSeen());
    // The skip has to outlast the repair. The tap after it ends the repair, and the one after that
    // opens the wheel.
    Play("skip 901\nwait 2\ntap fortune_wheel\nwait 4");
    EXPECT_TRUE(bubbleIsSeen());
    Play("tap fortune_wheel\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIRoulette"));
}

TEST_F(RoulettePlay, ABigfootStrollsInTheTownForGoodAndOpensTheWheel) {
    Launch(10);
    // Null while there is none. It is asked anew each time, as the entity is another one after
    // LeaveFor.
    auto bigfoot = [] { return PlayerEntities::Current()->GetEntity<EntityBigfoot>(); };
    // In front of a building, which he must not leave the tap to.
    auto tap = [&] {
        Play("look dairy\nwait 1");
        // He must stand still, or he would have walked off the spot before the tap lands.
        bigfoot()->StopMoving();
        bigfoot()->ViewGameObject()->SetPosition(The("dairy").Position() - Vector3(1.5f, 0, 1.5f));
        // A short run lets the new position reach the scene before it is tapped.
        RunFor(0.1);
        // Aims 0.55 above his feet, at the body.
        WorldTouches::Tap(bigfoot()->Position() + Vector3(0, 0.55f, 0));
        RunFor(1);
    };
    // One spawn need not bring a Bigfoot, so it is tried up to 40 times, 30 apart: 20 minutes of
    // game time at most.
    for (int run = 0; run < 40 && !bigfoot(); ++run) {
        CitizenSpawner::Instance()->DoSpawn(*Player::Current());
        RunFor(30);
    }
    ASSERT_TRUE(bigfoot());
    tap();
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    // While the wheel is broken he opens nothing, and a floating text says why.
    EXPECT_TRUE(SoaringText::Instance()->Shows(Language::Get("wheel_broken")));

    // Mends the wheel directly, without price or waiting.
    Wheel().GetData<ComponentRepairableData>()->SetIsRepaired(true);
    LeaveFor(60);
    ASSERT_TRUE(bigfoot()) << "at once";
    tap();
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIRoulette"));
    Play("tap Roulette/close");
    // Watched for 12 times 10, two minutes in all: at each look he must still be visible and have
    // no order.
    for (int i = 0; i < 12; ++i) {
        RunFor(10);
        ASSERT_TRUE(bigfoot()->ViewObject()) << "he never goes inside";
        ASSERT_FALSE(bigfoot()->Quest());
    }
}
