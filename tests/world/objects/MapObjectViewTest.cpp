/*
 * Checks how an entity looks and where it stands while it is pumped, flipped, dragged, hidden or
 * destroyed. The tests drive the view or the map data, let frames pass so that the movement runs,
 * and read the result from the body's transform, the sprite and the grid. A view starts a drag,
 * but the map owns it and accepts or cancels it, so a view that goes away or flips in the middle
 * has to leave the map in order.
 */
#include "camera/bubbles/BubbleNode.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/BoxCollider.h"
#include "presentation/tweens/FloatLinearTweener.h"
#include "support/MapObjectTest.h"

namespace {

class MapObjectView : public MapObjectTest {
protected:
    MapObjectView() {
        Building("barn", R"("Size": [2, 2, 3])");
        Building("hut", R"("Size": [1, 1, 1])");
        Building("hall", R"("Size": [6, 2, 6])");
    }

    static SceneObject& Body(const EntityBase& entity) { return *entity.ViewGameObject()->FindChild("body"); }
    static SpriteRenderer& Picture(const EntityBase& entity) {
        return *Body(entity).GetComponentBelow<SpriteRenderer>();
    }
    // Lift, fade and raised sorting have to be undone completely, and no tweener may remain on the
    // view.
    static void ExpectAtRest(const EntityBase& entity) {
        EXPECT_EQ(Body(entity).LocalPosition().y, 0);
        EXPECT_EQ(Picture(entity).GetColor().a, 1);
        EXPECT_EQ(Picture(entity).SortingOrder(), 0);
        EXPECT_EQ(Body(entity).GetComponent<SortingGroup>()->SortingOrder(), 0);
        EXPECT_FALSE(entity.GetViewComponent<FloatLinearTweener>());
    }
};

TEST_F(MapObjectView, APumpIsWeakerOnALargeFootprintAndKeepsTheMirror) {
    StartOnMap();
    for (auto [kind, flattest] : {std::pair("hut", 0.8f), std::pair("hall", 0.9f)}) {
        EntityBase& entity = Create(kind);
        MapOf(entity).SetFlipped(true);
        RunFor(0.5);
        MapOf(entity).Pump();
        float lowest = 1;
        // Keeps the lowest height seen, as the flattest moment may fall on any of the frames.
        for (int frame = 0; frame < 30; ++frame, Frames()) lowest = std::min(lowest, Body(entity).LocalScale().y);
        EXPECT_NEAR(lowest, flattest, 0.02) << kind;
        // The pump has to end at the mirrored scale, with x at -1, rather than at 1.
        EXPECT_EQ(Body(entity).LocalScale(), Vector3(-1, 1, 1)) << kind;
    }
}

TEST_F(MapObjectView, AFlipTurnsTheFootprintAndItsMirrorOutlastsHiding) {
    StartOnMap();
    EntityBase& barn = Create("barn", {0, 0, 0.5});
    for (bool flipped : {true, false}) {
        ViewOf(barn).SetFlipped(flipped);
        // An odd side is centred on half a cell, so the flip moves the centre from (0, 0.5) to
        // (0.5, 0) while the corner at (-1, -1) stays. The cell at (1.5, 0.5) is covered only when
        // flipped, as x then reaches 2 instead of 1.
        EXPECT_EQ(MapOf(barn).MapSize(), flipped ? Vector3(3, 2, 2) : Vector3(2, 2, 3));
        EXPECT_EQ(barn.Position(), flipped ? Vector3(0.5, 0, 0) : Vector3(0, 0, 0.5));
        EXPECT_EQ(StandingAt({1.5, 0, 0.5}) == &barn, flipped);
        Body(barn).SetActive(false);
        Body(barn).SetActive(true);
        EXPECT_EQ(Body(barn).LocalScale().x < 0, flipped);
    }
}

TEST_F(MapObjectView, ADragFadesAndLiftsItUntilItIsPutDown) {
    StartOnMap();
    EntityBase& barn = Create("barn", {0, 0, 0.5});
    Carry(barn, {3, 0, 2.5});
    EXPECT_FLOAT_EQ(Picture(barn).GetColor().a, 0.36f);
    EXPECT_FLOAT_EQ(Body(barn).LocalPosition().y, 0.32f);
    EXPECT_EQ(Body(barn).GetComponent<SortingGroup>()->SortingOrder(), 1);
    // Hovering lasts as long as the player holds the object, so its frames must not allocate.
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0);
    WorldTouches::Release();

    // Picked up again on its way down.
    Map::Instance()->DragAccept(false);
    // Three frames leave the descent unfinished, so the new lift starts from in between. It must
    // still arrive at the same fade as the first one.
    Frames(3);
    ViewOf(barn).StartDrag({}, {});
    RunFor(0.3);
    EXPECT_FLOAT_EQ(Picture(barn).GetColor().a, 0.36f);
    Map::Instance()->DragAccept(false);
    RunFor(0.3);
    ExpectAtRest(barn);
    // The barn now covers x 2 to 4 and z 1 to 4, and its former cells are free.
    EXPECT_EQ(StandingAt({3.5, 0, 2.5}), &barn);
    EXPECT_EQ(StandingAt({0.5, 0, 0.5}), nullptr);
}

TEST_F(MapObjectView, HiddenOrDestroyedInMidDragItLeavesNothingBehind) {
    StartOnMap();
    EntityBase &barn = Create("barn", {0, 0, 0.5}), &hut = Create("hut", {5.5, 0, 5.5});
    ViewOf(barn).StartDrag({}, {});
    RunFor(0.3);
    barn.ViewGameObject()->SetActive(false);
    // No frame runs between hiding and this check, so the effects of the drag have to be undone at
    // once.
    ExpectAtRest(barn);
    EXPECT_EQ(StandingAt({0.5, 0, 0.5}), nullptr);
    EXPECT_EQ(MapObject::ObjectList().size(), 1);

    ViewOf(hut).StartDrag({}, {});
    RunFor(0.1);
    hut.Destroy();
    Frames(2);
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_TRUE(MapObject::ObjectList().empty());
}

TEST_F(MapObjectView, OnlyTheDraggedObjectsFlipRestartsTheDragAndACancelNeverDoes) {
    StartOnMap();
    EntityBase &barn = Create("barn", {0, 0, 0.5}), &other = Create("barn", {8, 0, 8.5});
    MapOf(other).SetFlipped(true);
    // Collects the endings in order, so a wrong or repeated callback would show in the text.
    std::string ended;
    ViewOf(barn).StartDrag({&barn, [&] { ended += "confirmed"; }}, {&barn, [&] { ended += "cancelled"; }});
    // The dragged barn's own flip starts the drag anew, and the callbacks given above have to
    // survive that.
    ViewOf(barn).SetFlipped(true);

    // The new view takes over its entity's flip in the middle of the barn's drag. That has to put
    // it on its own cells, x 7 to 10 and z 7 to 9, and leave the drag alone.
    other.ViewObjectDestroy();
    other.ViewObjectCreate();
    EXPECT_TRUE(ViewOf(barn).IsDragged());
    EXPECT_EQ(StandingAt({9.5, 0, 8.5}), &other);

    // Cancelling turns the barn back, and that flip must not start another drag.
    Map::Instance()->DragCancel(false);
    EXPECT_EQ(ended, "cancelled");
    EXPECT_FALSE(MapOf(barn).IsFlipped());
    EXPECT_EQ(barn.Position(), Vector3(0, 0, 0.5));
}

TEST_F(MapObjectView, ADynamicObjectGetsAColliderInPlaceOfCells) {
    EntityKind("cart", R"({ "prefab": { "parts": ["MapObject"] },
                            "components": { "MAP": { "Size": [1, 2, 3], "IsDynamic": true } } })");
    StartOnMap();
    EntityBase& cart = Create("cart", {0.5, 0, 0.5});
    RunFor(0.5);
    BoxCollider& box = *ViewOf(cart).Collider();
    // The box follows the footprint, x 0 to 1 and z -1 to 2, and the height of 2, and reaches 0.2
    // below the ground.
    EXPECT_TRUE(SamePosition(box.WorldBounds().Min(), {0, -0.2, -1}));
    EXPECT_TRUE(SamePosition(box.WorldBounds().Max(), {1, 2, 2}));
    EXPECT_EQ(StandingAt({0.5, 0, 0.5}), nullptr);

    WorldTouches::LookAt({0, 0, 0});
    WorldTouches::Tap({0.5, 1, 0.5});
    EXPECT_EQ(Map::CurrentSelected(), &ViewOf(cart));
    MapOf(cart).IsClickableSet(&cart, false, 1);
    EXPECT_FALSE(box.IsEnabled());
}

TEST_F(MapObjectView, AViewThatOutlivesItsEntityLeavesTheMap) {
    StartOnMap();
    EntityBase& barn = Create("barn", {0, 0, 0.5});
    Ref<SceneObject> view = barn.ViewGameObject();
    // With these arguments the view object survives its entity. Its ties to the map still have to
    // go, or it would keep cells that belong to nobody.
    barn.Destroy(false, false);
    Frames();
    ASSERT_TRUE(view);
    EXPECT_FALSE(view->GetComponent<MapObject>());
    EXPECT_FALSE(view->GetComponent<BoxCollider>());
    EXPECT_EQ(Map::Instance()->NodeAt(Vector3(0.5, 0, 0.5))->Count(), 0);
}

TEST_F(MapObjectView, TheWorkingLoopEndsWithItsPassAtTheAuthoredSize) {
    EntityKind("pump", R"({ "components": { "MAP": { "Size": [1, 1, 1] } }, "prefab": {
        "mapObject": { "ScalingRoot": "#body" }, "children": [{ "name": "body", "scale": 2 }] } })");
    StartOnMap();
    EntityBase& pump = Create("pump");
    RunFor(0.5);
    EXPECT_EQ(Body(pump).LocalScale(), Vector3(2));
    MapOf(pump).StartDisney();
    // The stop falls in the middle of a pass, which plays to its end: the body is still squashed a
    // frame later, and afterwards returns to its authored scale of 2, not to 1.
    RunFor(2.6);
    MapOf(pump).StopDisney();
    Frames();
    EXPECT_LT(Body(pump).LocalScale().y, 1.95f);
    RunFor(2);
    EXPECT_EQ(Body(pump).LocalScale(), Vector3(2));
}

TEST_F(MapObjectView, AHiddenViewStaysOffTheGridWhenItIsFlipped) {
    StartOnMap();
    EntityBase& hut = Create("hut", {0.5, 0, 0.5});
    hut.ViewGameObject()->SetActive(false);
    // The hut fills a single cell, so the flip doesn't move it, and a mistaken put would show in
    // this very cell.
    MapOf(hut).SetFlipped(true);
    EXPECT_FALSE(StandingAt(hut.Position()));
}

TEST_F(MapObjectView, ALongPressPutsTheBubblesWhereTheEntityWould) {
    StartOnMap(R"({ "use": "services/Bubbles" })");
    EntityBase& hut = Create("hut", {0.5, 0, 0.5});
    // Nothing releases the hut, so the bubbles are measured while it is held.
    Carry(hut, {2.5, 0, 0.5});
    EXPECT_FLOAT_EQ(hut.GetBubbleNode()->GetObject().Position().y, 1.2f);
}

}
