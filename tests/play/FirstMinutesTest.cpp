/*
 * Plays a new player's first minutes as one long session, once on a wide and once on a tall
 * screen. The helpers each do one piece of farm work and check the stores before and after it.
 * They build on each other: the harvest pays for the sowing, the goods bring the coins, and the
 * coins buy the coop. At the end everybody is put to work, the player leaves for an hour, and the
 * finished work must be there to collect.
 */
#include "camera/bubbles/BubbleNode.h"
#include "engine/system/Clock.h"
#include "engine/system/Screen.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "play/PlayTest.h"
#include "support/WorldTouches.h"
#include "ui/drops/AttractedParticles.h"

using testing::Each;
using testing::Property;

namespace {

constexpr double Minute = 60;
constexpr Vector3 CoopPlace{8, 0, -13};

class SlowFirstMinutes : public PlayTest, public testing::WithParamInterface<Vector2Int> {
protected:
    static double Played() { return Clock::UnixNow() - StartTime; }
    static void WaitFor(const auto& worker) {
        ASSERT_TRUE(RunUntil([&] { return worker.IsReady(); }, 2 * Minute)) << worker.Name();
    }

    void GrowWheat() {
        Sow("wheat", All("field"));
        // Only the last field is waited for, then Harvest goes over them all.
        WaitFor(*All("field").back());
        Harvest();
    }

    void TakeTheLoafThatWaits() {
        WorldTouches::Tap(The("bakery").GetBubbleNode()->GetObject().Position() + Vector3(0, 0.7f, 0));
        RunFor(0.7);
        ASSERT_EQ(Count("bread"), 1);
        EXPECT_GT(AttractedParticles::TotalParticles(), 0);
        EXPECT_TRUE(FindWidget("indicators/bar"));
        RunFor(4);
        EXPECT_EQ(AttractedParticles::TotalParticles(), 0);
        EXPECT_FALSE(FindWidget("indicators/bar"));
    }

    void HarvestAndSow() {
        const double wheat = Count("wheat");
        Harvest();
        // Six come in and Sow spends the same six: with 10 in store there are 16, and then 10
        // again.
        ASSERT_EQ(Count("wheat"), wheat + 6);
        Sow("wheat", All("field"));
        ASSERT_THAT(All("field"), Each(Property(&EntityProducer::IsWorking, true)));
        ASSERT_EQ(Count("wheat"), wheat);
    }

    void MakeBreadCheeseAndMilk() {
        const double bread = Count("bread"), cheese = Count("cheese"), milk = Count("milk");
        Make(The("bakery"), "bread");
        Make(The("dairy"), "cheese");
        Feed(Yard("cow_pasture"), "milk");
        // Nobody waits for the dairy, so its cheese has to be done by the time the bakery and the
        // cows are.
        WaitFor(The("bakery"));
        Collect(The("bakery"));
        Harvest();
        WaitFor(Yard("cow_pasture"));
        Gather(Yard("cow_pasture"));
        Collect(The("dairy"));
        ASSERT_EQ(Count("bread"), bread + 1);
        ASSERT_EQ(Count("cheese"), cheese + 1);
        ASSERT_EQ(Count("milk"), milk) << "Two went into the cheese, and two came from the cows";
    }

    void SellThem() {
        Make(The("grocery"), "coins");
        WaitFor(The("grocery"));
        // Read after the wait and just before collecting, so that nothing but this sale counts.
        const double coins = Count("coins");
        Collect(The("grocery"));
        ASSERT_GE(Count("coins"), coins + 60);
    }

    void BuildACoop() {
        const double coins = Count("coins");
        Buy("chicken_coop", CoopPlace);
        ASSERT_EQ(Count("coins"), coins - 80);
        RunFor(20);
        Unwrap("chicken_coop");
        ASSERT_EQ(Yard("chicken_coop").Units().size(), 2u);
    }

    void Mill(std::string_view feed) {
        Make(The("feed_mill"), feed);
        WaitFor(The("feed_mill"));
        Collect(The("feed_mill"));
    }

    void SetEverybodyToWork() {
        Mill("cow_feed");
        Mill("chicken_feed");
        Feed(Yard("cow_pasture"), "milk");
        Feed(Yard("chicken_coop"), "egg");
        Make(The("bakery"), "bread");
        Sow("wheat", All("field"));
        // Both must still be busy, or the absence would have nothing to finish.
        ASSERT_FALSE(The("bakery").IsReady() || Yard("chicken_coop").IsReady());
    }

    static std::vector<double> Belongings() {
        return {double(Level()), Count("experience"), Count("coins"), Count("gems"), Count("wheat"), Count("milk")};
    }
};

}

TEST_P(SlowFirstMinutes, ANewPlayerFarmsBuildsLeavesAndFindsTheWorkDone) {
    Screen::SetSize(GetParam());
    Launch();
    const double gems = Count("gems");
    // A fatal failure leaves only the helper it happens in; the wrapper ends the whole test with
    // it.
    ASSERT_NO_FATAL_FAILURE(TakeTheLoafThatWaits());
    ASSERT_NO_FATAL_FAILURE(HarvestAndSow());
    ASSERT_NO_FATAL_FAILURE(MakeBreadCheeseAndMilk());
    ASSERT_NO_FATAL_FAILURE(SellThem());
    while (Level() < 2 && Played() < 4 * Minute) GrowWheat();
    // The loop above gives up after 4 * 60 = 240 seconds, so it can end without the level being
    // reached.
    ASSERT_EQ(Level(), 2);
    EXPECT_GT(Count("gems"), gems) << "The level brings some, and nothing so far has cost any";

    ASSERT_NO_FATAL_FAILURE(BuildACoop());
    while (Played() < 8 * Minute) {
        GrowWheat();
        Make(The("farm_stand"), "coins");
        WaitFor(The("farm_stand"));
        Collect(The("farm_stand"));
    }
    ASSERT_NO_FATAL_FAILURE(SetEverybodyToWork());

    const std::vector<double> belongings = Belongings();
    const Vector3 coopPlace = Yard("chicken_coop").Position();
    LeaveFor(60 * Minute);
    // Finished work stays with its producer until collected, so an hour away changes none of these
    // amounts.
    EXPECT_EQ(Belongings(), belongings);
    EXPECT_EQ(Yard("chicken_coop").Position(), coopPlace);
    EXPECT_THAT(All("field"), Each(Property(&EntityProducer::IsReady, true)));

    const double bread = Count("bread"), coins = Count("coins");
    Collect(The("bakery"));
    Gather(Yard("chicken_coop"));
    Collect(The("cottage"));
    EXPECT_EQ(Count("bread"), bread + 1);
    // An absolute number: the coop's two chickens were fed once, and no egg was gathered before.
    EXPECT_EQ(Count("egg"), 2);
    EXPECT_GT(Count("coins"), coins);
}

INSTANTIATE_TEST_SUITE_P(, SlowFirstMinutes, testing::Values(Vector2Int(1600, 900), Vector2Int(900, 1600)),
                         [](const auto& each) { return each.param.x > each.param.y ? "Landscape" : "Portrait"; });
