#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Frame.h"
#include "entities/producers/EntityYard.h"
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "windows/recipes/UIFeedBase.h"
#include "world/map/Map.h"

namespace {

using ViewOfTargets = PlayTest;

TEST_F(ViewOfTargets, TheMapMovesOnlyForWhatTheWindowWouldCover) {
    Launch(4);
    Play("look @3,14\ntap cow\nwait 1.5");
    const Vector3 yard = Yard("cow_pasture").Position();
    auto& sheet = Frame::Of(UIFeedBase::CurrentFeedWindow()->GetObject());
    EXPECT_GT(GameCamera::GetCamera()->WorldToScreen(yard).y, sheet.ScreenRect().Max().y);

    const Vector3 shown = GameCamera::PointCamera();
    Play("back\ntap cow\nwait 1.5\nback");
    EXPECT_EQ(GameCamera::PointCamera(), shown);

    Play("tap field:4\nwait 1.5");
    const Vector3 sown = GameCamera::PointCamera();
    Play("drag Produce/wheat field:4\nwait 1.5");
    EXPECT_TRUE(UIFeedBase::CurrentFeedWindow()) << "there are more fields to sow";
    EXPECT_EQ(GameCamera::PointCamera(), sown);
}

TEST_F(ViewOfTargets, ACafeWithoutRoomWaitsUnderTheFingerUntilAGoalIsTapped) {
    Launch(4);
    Play("tap MainDisplay/shop\nwait 1\ndrag Shop/cafe @-6,-5 1\nwait 0.5");
    ASSERT_TRUE(Map::IsDragging()) << "on the pavement beside the order board";
    Play("tap quests/Button\nwait 1");
    EXPECT_TRUE(FindWidget("Quest/closeButton"));
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_EQ(PlayerEntities::Current()->CountOf(&Kind("cafe")), 0);
}

}
