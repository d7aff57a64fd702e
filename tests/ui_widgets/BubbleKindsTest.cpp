/*
 * Tests the bubble button and the bubble that stays at the edge of the screen while its anchor is
 * out of sight. SetUp() starts a map with the bubble service and turns the view to the origin.
 * BoundedAt() hangs a bubble on an anchor placed under a point of the screen, and Seen() turns a
 * point of an object back into screen coordinates for comparison.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/draw/Camera.h"
#include "engine/system/Screen.h"
#include "presentation/effects/AudioController.h"
#include "support/MapObjectTest.h"
#include "ui_widgets/bubbles/BubbleBounded.h"
#include "ui_widgets/bubbles/BubbleButton.h"

namespace {

// Outlives a single test, so a second one that listens must empty it first.
std::vector<std::string> sounds;
void NoteSound(std::string_view id, float) { sounds.emplace_back(id); }

class BubbleKindsTest : public MapObjectTest {
protected:
    void SetUp() override {
        StartOnMap(R"({ "use": "services/Bubbles" })");
        WorldTouches::LookAt({});
    }

    // Its anchor is seen at that point of the screen.
    static BubbleBounded& BoundedAt(Vector2 point) {
        BubbleNode* anchor = Bubbles::GetBubbleNode(&SceneObject::Create("post"), {});
        anchor->GetObject().SetPosition(GameCamera::PointScreen2World(point));
        BubbleBounded& bubble = *anchor->GroupAdd("far")->AddPrefab<BubbleBounded>();
        RunFor(2);
        return bubble;
    }
    static Vector2 Seen(const SceneObject& object, Vector3 local = {}) {
        return WorldTouches::ScreenPoint(object.ToWorld(local));
    }
};

TEST_F(BubbleKindsTest, AButtonWithoutAnActionPassesTheTapOn) {
    AudioController::OnAudioRequested2D.Add<&NoteSound>();
    auto& carrier = Build<BubbleBounded>(R"({ "bubbleBounded": {} })");
    int carried = 0, own = 0;
    carrier.Init(nullptr, Callback<>([&] { ++carried; }));
    auto& button = *BuildUnder(&carrier.GetObject(), R"({ "bubbleButton": { "soundReaction": "pop" } })")
                        .GetComponent<BubbleButton>();

    // With no action of its own the button hands the tap to the carrier above it; after
    // SetOnClick() the carrier hears nothing more. The sound plays both times.
    button.OnTap();
    button.SetOnClick(Callback<>([&] { ++own; }));
    button.OnTap();
    EXPECT_EQ(carried, 1);
    EXPECT_EQ(own, 1);
    EXPECT_EQ(sounds, (std::vector<std::string>{"pop", "pop"}));
    EXPECT_FALSE(ExBubbleButton::AddOnClick(nullptr, {}));
}

TEST_F(BubbleKindsTest, ABoundedBubbleWaitsAtTheEdgeAndPointsHome) {
    ASSERT_EQ(Screen::Size(), Vector2Int(1600, 900));
    struct Case {
        Vector2 home, shown, pointing;
    };
    // The edge keeps 60 units free: a home at x 1700 is shown at 1600 - 60 = 1540. In the corner,
    // home (30, 20) seen from (60, 60) lies at (-30, -40), which divided by its length 50 gives
    // (-0.6, -0.8). The first bubble is in view and points straight down.
    for (auto [home, shown, pointing] : {Case{{500, 300}, {500, 300}, {0, -1}},
                                         {{1700, 450}, {1540, 450}, {1, 0}},
                                         {{800, 1000}, {800, 840}, {0, 1}},
                                         {{30, 20}, {60, 60}, {-0.6f, -0.8f}}}) {
        SceneObject& bubble = BoundedAt(home).GetObject();
        SceneObject& round = *bubble.FindChild("body/face/pointer/tipped");
        EXPECT_LT(glm::distance(Seen(bubble), shown), 1) << home.x;
        EXPECT_LT(glm::distance(glm::normalize(Seen(round, {0, -40, 0}) - Seen(round)), pointing), 0.02f) << home.x;
        EXPECT_NEAR(bubble.LocalScale().x, 1, 0.001f) << home.x;
    }
}

TEST_F(BubbleKindsTest, FromFarAwayItHasItsOwnSizeTakesTapsAndEasesBack) {
    BubbleBounded& bubble = BoundedAt({5000, 450});
    SceneObject& object = bubble.GetObject();
    EXPECT_NEAR(object.WorldScale().x, 1.4f, 0.001f);
    EXPECT_NEAR(GameCamera::GetCamera()->WorldToScreen(object.Position()).z, 100, 1.1f);
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0);

    int taps = 0;
    bubble.Init(nullptr, Callback<>([&] { ++taps; }));
    Tap(Seen(object));
    EXPECT_EQ(taps, 1);

    bubble.SetRotation(0);  // as its group's layout does: the size at the edge mustn't become its own
    SceneObject& anchor = bubble.Owner()->Owner()->GetObject();
    anchor.SetPosition({});
    // One frame is enough for the place but not for the size, which must ease back from its size
    // at the edge.
    Frames();
    EXPECT_TRUE(SamePosition(object.Position(), {}));
    EXPECT_GT(std::abs(object.LocalScale().x - 1), 0.01f);
    RunFor(2);
    EXPECT_NEAR(object.LocalScale().x, 1, 0.001f);
    EXPECT_FALSE(bubble.Hide());
}

TEST_F(BubbleKindsTest, AParentWithoutSizeLeavesItsScaleAlone) {
    // Under a scale of 0 no local scale can yield a wanted world size, and dividing by it would
    // give no usable number, so the bubble must keep its 1.
    auto& bubble =
        Build<BubbleBounded>(R"({ "position": [300, 0, -300], "scale": 0, "children": [{ "bubbleBounded": {} }] })");
    Frames(2);
    EXPECT_EQ(bubble.GetObject().LocalScale(), Vector3(1));
}

}
