/*
 * Checks the marker around the selected object or place. Taps and direct calls choose what it
 * marks; the tests then let time pass for the fades and read opacity and place from the sprite. A
 * change of object fades out at the old place before it fades in at the new one, so it is given
 * twice the time of a first showing.
 */
#include "world/objects/SelectionHighlight.h"

#include "camera/GameCamera.h"
#include "engine/draw/SpriteRenderer.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

namespace {

class SelectionMarker : public MapObjectTest {
protected:
    SelectionMarker() {
        Building("barn", R"("Size": [2, 2, 3], "FocusOnTap": false)");
        Building("cart", R"("Size": [1, 1, 1], "FocusOnTap": false, "IsDynamic": true)");
        StartOnMap(R"({ "use": "world/SelectionHighlight",
                        "set": { "SelectionHighlight.Offset": [0, 1, 0], "SelectionHighlight.Padding": 0.5 } },)" +
                   TestInterface::Alone(R"({ "use": "widgets/Window", "parts": ["WindowBase"] })"));
        TestInterface::Settle();
        Create("barn", {0, 0, 0.5});
        Create("cart", {4.5, 0, -3.5});
        WorldTouches::LookAt({0, 0, 0});
    }

    static SpriteRenderer& Marker() {
        return *SelectionHighlight::Instance()->GetObject().GetComponentBelow<SpriteRenderer>(true);
    }
    // A marker that is switched off counts as 0, whatever its colour says.
    static float Opacity() { return Marker().IsActiveAndEnabled() ? Marker().GetColor().a : 0; }
    // Takes off the offset of 1 set above, which leaves the position on the ground.
    static Vector3 Place() { return Marker().GetObject().Position() - AxisUp; }

    const Vector3 bareGround{-4, 0, 4};
};

TEST_F(SelectionMarker, FadesFromOneTappedObjectToTheNextAndFollowsWhatMoves) {
    EntityBase &barn = Find("barn"), &cart = Find("cart");
    EXPECT_EQ(Opacity(), 0);
    WorldTouches::Tap(barn.Position());
    RunFor(0.3);
    EXPECT_NEAR(Opacity(), 1, 1e-4);
    // The barn's 2 by 3 grows by the padding of 0.5 in all, not by 0.5 on either side.
    EXPECT_EQ(Marker().Size(), Vector2(2.5, 3.5));

    WorldTouches::Tap(cart.Position());
    EXPECT_EQ(Place(), barn.Position());
    RunFor(0.6);
    cart.SetViewObjectPosition({6, 0, -2});
    EXPECT_EQ(AllocationsIn([] { Frames(2); }), 0);
    EXPECT_EQ(Place(), cart.Position());
    EXPECT_NEAR(Opacity(), 1, 1e-4);

    cart.Destroy();
    RunFor(0.4);
    EXPECT_FALSE(Marker().IsActiveAndEnabled());
}

TEST_F(SelectionMarker, WaitsForADragToEndButNotForABlockedInterface) {
    EntityBase& barn = Find("barn");
    SelectionHighlight::Instance()->ShowHighlight(ViewOf(barn), false);
    ViewOf(barn).StartDrag({}, {});
    // A tap on bare ground would end the highlight, but the drag holds it.
    WorldTouches::Tap(bareGround);
    RunFor(0.6);
    EXPECT_NEAR(Opacity(), 1, 1e-4);

    // Blocked before the drag ends, to show that a block doesn't delay the hiding.
    GameCamera::Block(&barn, GameCamera::Restrictions::Everything);
    Map::Instance()->DragCancel(true);
    RunFor(0.4);
    EXPECT_EQ(Opacity(), 0);
}

TEST_F(SelectionMarker, StaysWhileAWindowIsOpen) {
    WorldTouches::Tap(Find("barn").Position());
    GUIManager::OpenWindow<WindowBase>();
    TestInterface::Settle();
    WorldTouches::Tap({0, 0, 0});
    RunFor(0.6);
    EXPECT_NEAR(Opacity(), 1, 1e-4);
    TestInterface::PressBack();
    RunFor(1);
    EXPECT_EQ(Opacity(), 0);
}

TEST_F(SelectionMarker, OverAPlaceItStaysUntilItIsHidden) {
    SelectionHighlight::Instance()->ShowHighlight(Vector3(3, 0, 3), Vector3(1));
    // No object belongs to this marker, so the tap leaves it alone and Hide() has to end it.
    WorldTouches::Tap(bareGround);
    RunFor(0.6);
    EXPECT_NEAR(Opacity(), 1, 1e-4);
    EXPECT_EQ(Place(), Vector3(3, 0, 3));
    SelectionHighlight::Instance()->Hide();
    RunFor(0.3);
    EXPECT_EQ(Opacity(), 0);
}

}
