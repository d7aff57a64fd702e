/*
 * Plays advertisements through as a player would: a video that speeds up the bakery, the banner
 * and cards that come unasked, and the wall of offers. Taps are scripted, and gems or remaining
 * views are compared before and after, so that a reward booked twice shows up. Two of the tests
 * end with a stay away from the game, which must not book anything again.
 */
#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "services/ads/AdsVostek.h"
#include "support/TestServer.h"

namespace {

using AdsPlay = PlayTest;

TEST_F(AdsPlay, AVideoWatchedToItsEndFinishesTheBread) {
    Launch(8);
    if (The("bakery").IsReady()) Collect(The("bakery"));
    Make(The("bakery"), "pancakes");
    const int left = AdsVostek::GetLeftCount("speedup");
    // The video that is broken off comes first, since it leaves the bread unfinished for the
    // second round. The bool counts as 0 or 1, so the views stay at left and then drop to left -
    // 1.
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

TEST_F(AdsPlay, WhatNobodyAskedForIsPlayedOnlyBesideTheServerAndACardBringsTwoGems) {
    std::optional<TestServer> server;
    Launch(14);
    for (bool online : {false, true}) {
        if (online) server.emplace();
        LeaveFor(4000);
        RunFor(25);
        EXPECT_EQ(FindWidget("TestAds/banner") != nullptr, online);
        Skip(4000);
        RunFor(2);
        const double before = Count("gems");
        Play("tap MainDisplay/shop\nwait 1");
        // The finger holds the field until the "up" below, so a card that is due has to wait for
        // that.
        if (online) Play("down Shop/field\nmove 700 400\nwait 0.3\nmove 900 420\nwait 1");
        EXPECT_FALSE(FindWidget("TestAds/card")) << "over what he is placing";
        Play(online ? "up\nwait 2" : "tap Shop/close\nwait 2");
        ASSERT_EQ(FindWidget("TestAds/card") != nullptr, online);
        if (online) Play("tap TestAds/card/close\nwait 2\nback\nwait 3");
        EXPECT_EQ(Count("gems"), before + 2 * online);
    }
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
