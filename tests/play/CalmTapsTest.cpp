/*
 * Checks what a finger does on the map depending on how long it stays, where it starts and what is
 * open. Short presses select, collect or open, long ones pick a building up, and a drag beside the
 * shop moves the camera. The last two tests sweep over cows and a field until feed or room runs
 * out, and expect the dialog to stand without the prompts beneath it until it is answered.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "windows/recipes/UIFeedBase.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

using CalmTaps = PlayTest;

TEST_F(CalmTaps, ReachWhateverTheyMeetAndOnlyALongPressPicksUp) {
    Launch(7);
    EntityBase::Create(&Kind("martha"), {-0.5f, 0, -3});
    RunFor(8);
    // Three lengths mark the borders: 0.4 seconds is still a tap, 0.6 selects nothing, and 2.2 at
    // the end of the test picks the bakery up.
    Play("look clock_tower\ndown clock_tower\nwait 0.6\nup\nwait 1");
    EXPECT_FALSE(Map::CurrentSelected()) << "a longer press is none, also on what can't be moved";
    for (const char* name : {"field", "bakery", "barn", "clock_tower", "martha"}) {
        Play(Format("look {0}\ndown {0}\nwait 0.4\nup\nwait 1", name));
        EXPECT_FALSE(Map::IsDragging()) << name;
        const IMapObject* tapped = Map::CurrentSelected();
        // Compares scene objects, so that a neighbour selected by mistake fails too. The null
        // check has to come first.
        EXPECT_TRUE(tapped && &tapped->GetSceneObject() == NamedThings::Entity(name)->ViewGameObject()) << name;
        Tidy();
    }
    Play("look bakery\ndown bakery\nwait 2.2");
    EXPECT_TRUE(Map::IsDragging());
}

TEST_F(CalmTaps, CollectFromAFactoryWithoutAMoveOfTheCamera) {
    Launch(3);
    // Pulls the bakery away from the middle by 250 points. Otherwise a camera that centres on it
    // would hardly move, and the check below would pass all the same.
    Play("look bakery\nwait 1\ndrag 800 300 800 550 0.4\nwait 1");
    ASSERT_TRUE(The("bakery").IsReady());
    const Vector3 before = GameCamera::PointCamera();
    Play("tap bakery\nwait 1");
    EXPECT_FALSE(The("bakery").IsReady());
    EXPECT_LT(glm::distance(GameCamera::PointCamera(), before), 0.01f);
}

TEST_F(CalmTaps, BesideTheOpenShopPanTheMap) {
    Launch(3);
    const Vector3 before = GameCamera::PointCamera();
    Play("tap MainDisplay/shop\nwait 1");
    ASSERT_TRUE(GUIManager::AnyWindowsOpened());
    Play("drag 900 400 1100 500 0.4\nwait 1");
    EXPECT_TRUE(GUIManager::AnyWindowsOpened()) << "he looks for room";
    EXPECT_GT(glm::distance(GameCamera::PointCamera(), before), 1);

    // With the camera blocked the same drag moves nothing, yet it must not be taken for a tap that
    // closes the shop.
    GameCamera::Block(GameCamera::Restrictions::Move);
    Play("drag 900 400 1100 500 0.4\nwait 1");
    EXPECT_TRUE(GUIManager::AnyWindowsOpened()) << "the map stays where it is";
}

TEST_F(CalmTaps, WhenFeedRunsOutInASweepTheOfferStandsAlone) {
    Launch(3);
    // Leaves exactly one portion, whatever was there: 5 in stock get -4, none get 1. The sweep
    // passes two cows, so the feed runs out on the way.
    Play(Format("give cow_feed {0}", 1 - Count("cow_feed")));
    Play("look cow\nwait 1\ntap cow\nwait 1\n"
         "down FeedAnimal/milk\nwait 0.2\nmove cow:1\nwait 0.3\nmove cow:2\nwait 0.3\nup\nwait 1");
    EXPECT_TRUE(FindWidget("Dialog"));
    EXPECT_FALSE(FindWidget("FeedAnimal/prompt") || FindWidget("Progress"));
    Play("tap Dialog/close\nwait 1");
    EXPECT_TRUE(FindWidget("FeedAnimal/prompt") && FindWidget("Progress"));
}

TEST_F(CalmTaps, WhenTheSiloIsFullItsOfferStandsAloneAndThenTheHarvestGoesOn) {
    Launch(4);
    PlayerItems::Storage& silo = PlayerItems::Current()->GetStorage("silo");
    // Takes up all the room that is left, so that the first ear of wheat already finds the silo
    // full.
    PlayerItems::Current()->AddItem(ItemData::FindAsset("wheat")->id, silo.Room(), nullptr, ProcessMethod::NoCheck);
    const double wheat = Count("wheat");
    Play("look field\nwait 1\ntap field\nwait 1");
    // Declining has to come before accepting, because the accepted offer makes room and the dialog
    // wouldn't come again. In both rounds the refused harvest leaves the wheat as it was.
    for (const char* answer : {"Dialog/close", "Dialog/buttons"}) {
        Drag(CenterOf(*UIFeedBase::GetItemObject(nullptr, false)), NamedThings::OnScreen("field").value());
        RunFor(1);
        EXPECT_EQ(Count("wheat"), wheat);
        EXPECT_FALSE(FindWidget("Produce/prompt"));
        Play(Format("tap {0}\nwait 1", answer));
        EXPECT_TRUE(FindWidget("Produce/prompt"));
    }
    Drag(CenterOf(*UIFeedBase::GetItemObject(nullptr, false)), NamedThings::OnScreen("field").value());
    EXPECT_EQ(Count("wheat"), wheat + 2);
}
