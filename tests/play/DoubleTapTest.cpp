#include "game_economy/trader/EntityTrader.h"
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"

namespace {

struct DoubleTap : PlayTest {
    // What the first tap has brought up under the finger costs gems, too.
    static void ExpectPaidOnce(std::string_view button) {
        const Vector2 point = CenterOf(button);
        const double gems = Count("gems");
        Tap(point);
        const double left = Count("gems");
        EXPECT_LT(left, gems) << button;
        Tap(point);
        EXPECT_EQ(Count("gems"), left) << button;
        RunFor(1);
        EXPECT_EQ(Count("gems"), left) << button;
    }
};

TEST_F(DoubleTap, EndsOneJobOfAFactoryAndOneCrop) {
    Launch(6);
    Play("tap bakery\nwait 3\ntap bakery\nwait 1\ndrag Factory/bread bakery\nwait 1\ndrag Factory/bread bakery\nwait 1");
    ExpectPaidOnce("Factory/places/buy");
    ExpectPaidOnce("Factory/speedUp");
    Tidy();
    Harvest();
    Sow("wheat", All("field"));
    Play("tap field\nwait 1");
    ExpectPaidOnce("Progress/one");
}

TEST_F(DoubleTap, RenewsTheMarketsStockOnceAndBuysNothingWithANewPlace) {
    Launch(6);
    Play("look market\nwait 1\ntap market\nwait 2");
    ExpectPaidOnce("Fair/action");
    const double coins = Count("coins");
    ExpectPaidOnce(Format("Fair/Row:{0}", PlayerEntities::Current()->GetEntity<EntityTrader>()->Items().size() + 1));
    EXPECT_EQ(Count("coins"), coins);
}

}
