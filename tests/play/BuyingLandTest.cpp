/*
 * Buys plots of land by tapping them, from the refusals with their reasons through payment, timer
 * and speeding up to building on the new ground. The fixture aims at a plot by its index and reads
 * back the two answers a tap can give without a window: the soaring message and the highlighted
 * mesh. A plot that has been paid for still has to be cleared, and where the player stays in the
 * game, it opens through a further tap once its time is up.
 */
#include "PlayTest.h"

#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "engine/scene/BoxCollider.h"
#include "engine/ui/Text.h"
#include "game_steps/achievements/AchievementManager.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/PlayerEntities.h"
#include "support/WorldTouches.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/areas/AreaManager.h"
#include "world/areas/visuals/AreaSelection.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

class BuyingLand : public PlayTest {
protected:
    static Area& Plot(int index) { return *AreaManager::GetArea(index); }
    // Brings the plot's centre into view before tapping it, so that the tap doesn't depend on
    // where the camera was. The script's ground points take x and z, as y is the height.
    static void TapPlot(int index) {
        const Vector3 middle = Plot(index).Center();
        Play(Format("look @{0},{1}\ntap @{0},{1}\nwait 0.6", middle.x, middle.z));
    }
    // A message that isn't active counts as "", whatever its text component still holds.
    static std::string Message() {
        return SoaringText::Instance()->IsActive()
                   ? SoaringText::Instance()->GetObject().GetComponentBelow<Text>()->GetText()
                   : "";
    }
    static std::string Highlighted() {
        const auto& mesh = AreaSelection::Instance()->ShownMesh();
        return mesh ? mesh->Name : "";
    }
};

TEST_F(BuyingLand, ATapTellsWhatIsMissing) {
    Launch();
    TapPlot(8);
    EXPECT_EQ(Message(), "Lane meadow\nReach level 3 first");
    EXPECT_EQ(Highlighted(), "plot8_mesh");

    // With the level out of the way, the next obstacle shows: plot 20 has no neighbour that is
    // unlocked. The game then points to plot 14 as the way there, and the camera must have reached
    // it within ten seconds.
    for (int index : {14, 15, 20}) Plot(index).Level = 1;
    TapPlot(20);
    EXPECT_EQ(Message(), "Buy the land next to it first");
    EXPECT_EQ(Highlighted(), "plot14_mesh");
    RunFor(10);
    EXPECT_TRUE(Plot(14).IsInside(GameCamera::PointCamera()));
    EXPECT_EQ(Highlighted(), "plot14_mesh");

    // Its only ways in are being cleared already.
    for (int index : {14, 15}) Plot(index).SetUnlockFinishTime(Clocks::Time() + 100);
    TapPlot(20);
    EXPECT_EQ(Message(), "");
    EXPECT_EQ(Highlighted(), "") << "The tap fell elsewhere";
    EXPECT_FALSE(FindWidget("Dialog"));
}

TEST_F(BuyingLand, APaidPlotAnswersThroughItsBubble) {
    Launch(5);
    // The collider's centre is given in the bubble's own coordinates, so it has to be turned into
    // a world point before the tap.
    auto tapBubble = [] {
        const auto& bubble = *Plot(9).GetObject().GetComponentBelow<BoxCollider>();
        WorldTouches::Tap(bubble.GetObject().ToWorld(bubble.center));
        RunFor(0.6);
    };
    TapPlot(9);
    Play("tap Dialog/ConfirmButton\nwait 1");
    tapBubble();
    EXPECT_EQ(TextOf("Progress/title"), "Clearing the land");
    Play("skip 120\nwait 3");
    tapBubble();
    EXPECT_TRUE(Plot(9).Unlocked());
}

TEST_F(BuyingLand, APlotThatIsClearedWhileHeIsAwayCountsAsBought) {
    Launch(5);
    // Looks the achievement up afresh on each call, so that no reference is carried across
    // LeaveFor.
    auto counted = [] {
        auto& all = AchievementManager::Current()->Achivements();
        return (*std::ranges::find(all, AchievementType::BuyArea, &Achievement::actionType))->progress;
    };
    const int before = counted();
    QuestData* quest = QuestDatabase::Instance()["elbow_room"];
    QuestManager::Current()->QuestBegin(quest);
    TapPlot(9);
    Play("tap Dialog/ConfirmButton\nwait 1");
    LeaveFor(1000);
    EXPECT_TRUE(Plot(9).Unlocked());
    EXPECT_EQ(counted(), before + 1);
    QuestManager& quests = *QuestManager::Current();
    EXPECT_TRUE(quests.GetReward(quests.GetActive(quest)));
    // Coming back a second time must not count the plot again.
    LeaveFor(1);
    EXPECT_EQ(counted(), before + 1);
}

TEST_F(BuyingLand, PickingSomethingUpClosesTheTimer) {
    Launch(5);
    // Starts the clearing directly, without the dialog, so that the next tap opens the timer.
    Plot(9).TryUnlock();
    TapPlot(9);
    Play("look field\nwait 0.5");
    ASSERT_TRUE(FindWidget("Progress/title"));
    Play("down field\nwait 2.5");
    ASSERT_TRUE(Map::IsDragging());
    EXPECT_FALSE(FindWidget("Progress/title"));
}

TEST_F(BuyingLand, WhoBuildsOnLandThatIsntHisIsToldSo) {
    Launch(6);
    // Each case names what to bring into view, what to take from the shop, where to drop it, and
    // the key of the expected message. The first one spells out std::tuple because the list takes
    // its element type from it.
    for (const auto& [seen, kind, finger, why] :
         {std::tuple("@13,15", "field", "@19,13", "DragOnUnbought"), {"@20,8", "field", "@25,4", "DragOnPublic"},
          // A street may lie there, but not on the clock tower.
          {"clock_tower", "street", "clock_tower", "DragOn"}}) {
        Play(Format("look {0}\nwait 1\ntap MainDisplay/shop\nwait 1\ndrag Shop/{1} {2} 1\nwait 0.5", seen, kind, finger));
        EXPECT_EQ(Message(), Language::Get(why));
        // Ends this drag before the next round takes another thing from the shop.
        Map::Instance()->DragCancel(true);
    }
}

TEST_F(BuyingLand, APlotIsBoughtSpedUpOpenedAndBuiltOn) {
    Launch(5);
    ASSERT_TRUE(Plot(8).Unlocked());
    const Vector3 place{-12, 0, -6};
    // Asks with the footprint of a cottage that the farm already has, so one must exist at this
    // level. The same question is put before the purchase and after the speeding up.
    auto fits = [&] {
        return Map::CheckFreeSpace(
            PlayerEntities::Current()->GetEntity("cottage")->GetData<ComponentMapObjectData>()->GetMapObject(), place);
    };
    EXPECT_FALSE(fits());
    const double coins = Count("coins"), gems = Count("gems"), experience = Count("experience");

    TapPlot(9);
    Play("tap Dialog/close\nwait 0.5");
    EXPECT_EQ(Count("coins"), coins);
    TapPlot(9);
    Play("tap Dialog/ConfirmButton\nwait 0.5");
    EXPECT_EQ(Count("coins"), coins - 250);

    // The tap that opens the timer's window must not close it, and neither must a second.
    TapPlot(9);
    TapPlot(9);
    EXPECT_EQ(TextOf("Progress/title"), "Clearing the land");
    Play("tap Progress/one\nwait 0.5");
    // Gems end the waiting but don't open the land: the cottage still doesn't fit until the plot
    // is tapped.
    EXPECT_LT(Count("gems"), gems);
    EXPECT_FALSE(fits());

    TapPlot(9);
    EXPECT_EQ(Highlighted(), "");
    TapPlot(9);
    // Two taps have followed the speeding up, and together they may bring the 10 points just once.
    EXPECT_EQ(Count("experience"), experience + 10);
    Buy("cottage", place);
    EXPECT_TRUE(Map::Instance()->NodeAt(place)->GetObject());
}
