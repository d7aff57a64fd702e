#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "services/ads/AdsVostek.h"

namespace {

using AdsPlay = PlayTest;

TEST_F(AdsPlay, AVideoWatchedToItsEndFinishesTheBread) {
    Launch(8);
    if (The("bakery").IsReady()) Collect(The("bakery"));
    Make(The("bakery"), "pancakes");
    const int left = AdsVostek::GetLeftCount("speedup");
    for (bool toTheEnd : {false, true}) {
        TapOn(The("bakery"));
        Play("tap Factory/video\nwait 2");
        Play(toTheEnd ? "wait 4" : "tap TestAds/video/close\nwait 1");
        EXPECT_EQ(The("bakery").IsReady(), toTheEnd);
        EXPECT_EQ(AdsVostek::GetLeftCount("speedup"), left - toTheEnd);
        Tidy();
    }
    LeaveFor(60);
    EXPECT_EQ(AdsVostek::GetLeftCount("speedup"), left - 1);
}

TEST_F(AdsPlay, AnOfferOnTheWallBringsItsGemsOnce) {
    Launch(8);
    const double before = Count("gems");
    Play("tap MainDisplay/offerwall\nwait 1\ntap TestOffers/do\nwait 1\ntap "
         "Dialog/buttons\nwait 8");
    EXPECT_EQ(Count("gems"), before + 2);
    LeaveFor(60);
    RunFor(8);
    EXPECT_EQ(Count("gems"), before + 2);
    Play("tap MainDisplay/offerwall\nwait 1");
    EXPECT_TRUE(FindWidget("TestOffers/done"));
}

}
