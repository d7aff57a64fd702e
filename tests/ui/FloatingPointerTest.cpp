/*
 * Drives the arrows, hands and frames that point at widgets or world objects, and checks which are
 * drawn, where, and what they leave behind. Requests go through FloatingGUI under an owner object,
 * and the fixture's three owners let requests compete for a target or take each other's place.
 * Drawn reduces the outcome to a string of owner digits, while OnScreen gives a pointer's origin
 * on the screen. Tests advance time themselves, because lost targets, camera moves and animations
 * show up as frames run.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "support/GameTest.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/WindowBackground.h"

namespace {

// Compares x and y alone, within half a unit, so a Vector3 can be passed as it is.
MATCHER_P(IsAbout, point, "") {
    *result_listener << Format("at ({0}, {1})", arg.x, arg.y);
    return glm::distance(Vector2(arg), Vector2(point)) < 0.5f;
}

class FloatingPointers : public GameTest {
protected:
    void SetUp() override {
        StartGame(TestInterface::Scene("", R"(
            { "name": "corner", "frame": { "size": [200, 100], "pivot": 0, "position": [-600, 0] } },
            { "name": "row", "frame": { "size": [400, 50] }, "row": {}, "children": [
                { "name": "a", "frame": { "size": [100, 50] }, "button": {} }, { "name": "b", "frame": { "size": [100, 50] } }] },
            { "name": "lifted", "canvas": { "overrideSorting": true, "sortingOrder": 7 }, "children": [
                { "name": "branch", "children": [{ "name": "deep", "frame": { "size": 40 } }] }, { "name": "later" }] })"));
        TestInterface::Settle();
        WorldTouches::LookAt({});
    }

    static SceneObject* W(std::string_view path) { return &WidgetAt(path); }
    static SceneObject& Pointer(const Object* owner) { return FloatingGUI::Get(owner)->GetObject(); }
    static Vector2 OnScreen(const Object* owner) { return Frame::Of(Pointer(owner)).LocalToScreen({}); }
    // A pointer can exist and yet be inactive while another is drawn in its place, so both are
    // asked. DoesExists comes first, as Pointer dereferences what Get returns.
    std::string Drawn() const {
        std::string drawn;
        for (auto [owner, name] : {std::pair(one, '1'), std::pair(two, '2'), std::pair(three, '3')})
            if (FloatingGUI::DoesExists(owner) && Pointer(owner).IsActiveInScene()) drawn += name;
        return drawn;
    }

    Owned<Object> owners[3] = {Make<Object>(), Make<Object>(), Make<Object>()};
    Object *one = owners[0].Get(), *two = owners[1].Get(), *three = owners[2].Get();
};

TEST_F(FloatingPointers, TheNewestIsDrawnAHandKeepsItsPlaceAndEachTargetDrawsOne) {
    FloatingGUI::ArrowShow(one, W("a"));
    FloatingGUI::ArrowShow(two, W("a"));
    EXPECT_EQ(Drawn(), "2");
    FloatingGUI::HandBegin(three, W("b"));
    // This request is newer than the hand's and has a target to itself, yet the hand stays the one
    // thing drawn until it is hidden. After that one is back on a, since two has moved to corner.
    FloatingGUI::FrameShow(two, W("corner"));
    EXPECT_EQ(Drawn(), "3");
    FloatingGUI::Hide(three);
    EXPECT_EQ(Drawn(), "12");

    // Visibility is set while three has no request running, and it still applies to the arrow
    // shown next. Once that is lifted, one is drawn on a, and three waits there until one is made
    // invisible.
    FloatingGUI::SetVisible(three, false);
    FloatingGUI::ArrowShow(three, W("a"));
    EXPECT_EQ(Drawn(), "");
    FloatingGUI::SetVisible(three, true);
    FloatingGUI::SetActive();
    EXPECT_EQ(Drawn(), "12");
    FloatingGUI::SetVisible(one, false);
    EXPECT_EQ(Drawn(), "23");
}

TEST_F(FloatingPointers, AHandThatLosesItsTargetOrItsParentLeavesNothingBehind) {
    SceneObject& cart = SceneObject::Create("cart");
    // A world target, a widget, and a widget lost with its parent. The row comes last, because
    // destroying it takes b along, which the second case still needs.
    const std::pair<SceneObject*, SceneObject*> targetAndLost[] = {
        {&cart, &cart}, {W("b"), W("b")}, {W("a"), W("row")}};
    for (auto [target, lost] : targetAndLost) {
        FloatingGUI::ArrowShow(one, W("corner"));
        FloatingGUI::HandBegin(two, target);
        DestroyNow(lost);
        Frames();
        EXPECT_EQ(Drawn(), "1");
        EXPECT_FALSE(FloatingGUI::DoesExists(two));

        FloatingGUI::HandBegin(three, W("corner"));
        FloatingGUI::Hide(two);
        EXPECT_EQ(Drawn(), "3") << "The pool's hand is another owner's by now";
        FloatingGUI::Hide(three);
    }
}

TEST_F(FloatingPointers, AHandGoesOnWithoutItsFirstTargetAndIsHiddenFromThatAnchor) {
    SceneObject &cart = SceneObject::Create("cart"), &barn = SceneObject::Create("barn");
    FloatingGUI::HandAppend(one, &cart);
    FloatingGUI::HandAppend(one, &barn);
    // A hand ends when its sole target goes, as in the test above; with a second one left it moves
    // on to barn.
    DestroyNow(&cart);
    Frames();
    EXPECT_EQ(FloatingGUI::GetTarget(one), &barn);
    FloatingGUI::HandBegin(one, &barn);
    FloatingGUI::CheckUnused();
    EXPECT_EQ(Drawn(), "1");
}

TEST_F(FloatingPointers, OnAWidgetItJoinsTheBranchUnnoticedAndComesBackClean) {
    Vector2 neighbour = CenterOf("b");
    bool clicked = false;
    WidgetAt<Button>("a").AddListener({one, [&] { clicked = true; }});
    FloatingGUI::ArrowShow(one, W("a"));
    // The tap lands on a while the arrow points at it, so the click shows that the arrow does not
    // take the touch. The unchanged centre of b shows that the row reserves no room for the arrow,
    // though it is now a child right after a.
    TapWidget("a");
    EXPECT_TRUE(clicked);
    EXPECT_EQ(CenterOf("b"), neighbour);
    EXPECT_EQ(W("row")->Children()[1], &Pointer(one));

    FloatingGUI::ArrowShow(one, W("corner"), AxisUp);
    // The widget's left edge is at 200 and half its width is 100. Its lower edge is at 450, so 135
    // puts the arrow above its height of 100.
    EXPECT_THAT(OnScreen(one), IsAbout(Vector2(200 + 100, 450 + 135)));

    FloatingGUI::ArrowShow(one, W("deep"), {}, 90);
    SceneObject& arrow = Pointer(one);
    const Canvas& canvas = *arrow.GetComponent<Canvas>();
    // The arrow goes in next to branch, the ancestor of deep directly below the canvas, and so
    // before later. It also takes over that canvas's sorting order.
    EXPECT_EQ(W("lifted")->Children()[1], &arrow);
    EXPECT_TRUE(canvas.OverridesSorting() && canvas.SortingOrder() == 7);
    FloatingGUI::Hide(one);
    // Hiding hands the object back to gui instead of destroying it, so the sorting and the turn of
    // 90 degrees must be undone before its next use.
    EXPECT_EQ(arrow.Parent(), W("gui"));
    EXPECT_FALSE(canvas.OverridesSorting());
    EXPECT_THAT(arrow.Right(), testing::Truly([](Vector3 right) { return right.x > 0.999f; }));
}

TEST_F(FloatingPointers, AnArrowThatAWindowCoveredBobsAgainAndSoDoesTheNextOne) {
    SceneObject& barn = SceneObject::Create("barn");
    // Pointer is asked anew in each call, because the arrow shown later may be another object.
    auto bobs = [&] {
        Frames(2);
        const SceneObject& picture = *Pointer(one).Children().at(0);
        const Vector3 before = picture.LocalPosition();
        RunFor(0.2);
        return picture.IsActiveInScene() && picture.LocalPosition() != before;
    };
    FloatingGUI::ArrowShow(one, &barn, AxisUp);
    WindowBackground::Show(WindowBackground::Mode::Solid);
    EXPECT_FALSE(bobs());
    WindowBackground::Hide();
    EXPECT_TRUE(bobs());

    WindowBackground::Show(WindowBackground::Mode::Solid);
    // The frames let the window take effect on the arrow before it is hidden; the next arrow must
    // not inherit that halted state.
    Frames(2);
    FloatingGUI::Hide(one);
    WindowBackground::Hide();
    FloatingGUI::ArrowShow(one, &barn, AxisUp);
    EXPECT_TRUE(bobs());
}

TEST_F(FloatingPointers, AnArrowMakesRoomOnlyForBubblesInSight) {
    SceneObject& wheel = SceneObject::Create("wheel");
    BubbleNode& bubbles = *Bubbles::GetBubbleNode(&wheel, AxisUp);
    bubbles.GroupAdd("chip")->AddExisting(&SceneObject::Create("bubble").AddComponent<Bubble>());
    FloatingGUI::ArrowShow(one, &wheel, AxisUp);
    auto height = [&] {
        Frames(2);
        return OnScreen(one).y - WorldTouches::ScreenPoint(AxisUp).y;
    };
    EXPECT_GT(height(), 50);
    // The bubbles still exist after this, so the arrow has to go by their visibility and not by
    // their number.
    bubbles.SetHidden(true);
    EXPECT_NEAR(height(), 0, 0.5);
}

TEST_F(FloatingPointers, AHandFadesInPressesDragsAndBeginsAgain) {
    FloatingGUI::HandAppend(one, W("a"));
    FloatingGUI::HandAppend(one, W("b"));
    auto isPressed = [] { return WidgetAt<Image>("FloatingHand").GetSprite() == &Sprite::Get("pointer_hand_pressed"); };
    // Counted from the start, the hand is still raised at 0.4, pressed on a at 1.1, about halfway
    // to b at 1.55, released on b at 2.15 and back on a at 2.65 for the next round.
    RunFor(0.4);
    EXPECT_FALSE(isPressed());
    RunFor(0.7);
    EXPECT_TRUE(isPressed());
    EXPECT_THAT(OnScreen(one), IsAbout(CenterOf("a")));
    RunFor(0.45);
    EXPECT_NEAR(OnScreen(one).x, (CenterOf("a").x + CenterOf("b").x) / 2, 12);
    RunFor(0.6);
    EXPECT_FALSE(isPressed());
    EXPECT_THAT(OnScreen(one), IsAbout(CenterOf("b")));
    RunFor(0.5);
    EXPECT_THAT(OnScreen(one), IsAbout(CenterOf("a")));
}

TEST_F(FloatingPointers, AFrameSurroundsAWidgetOrAllCornersOfABox) {
    auto area = [] { return Frame::Of(WidgetAt("FloatingFrame/area")).ScreenRect(); };
    FloatingGUI::FrameShow(one, W("a"), {}, {10, 10, 30, 10}, 90);
    // The padding is added to the widget's 100 by 50: 100 + 10 + 30 = 140 and 50 + 10 + 10 = 70.
    // The right side gets 20 more than the left, which moves the centre right by 10. The arrow
    // sits on the left edge, 140 / 2 = 70 from the centre.
    EXPECT_THAT(area().Size(), IsAbout(Vector2(140, 70)));
    EXPECT_THAT(area().Center(), IsAbout(CenterOf("a") + Vector2(10, 0)));
    EXPECT_THAT(WidgetAt<ParticleSystem>("sparks").ShapeScale(), IsAbout(Vector2(180, 110)));
    EXPECT_THAT(CenterOf("FloatingFrame/arrow"), IsAbout(area().Center() - Vector2(70, 0)));
    EXPECT_FALSE(FindWidget("FloatingFrame/hand"));

    SceneObject& barn = SceneObject::Create("barn");
    barn.SetLocalScale(Vector3(2));
    FloatingGUI::FrameShow(one, &barn, {}, Vector4(5), 0, false, true);
    // Without a collider the barn counts as a point, so just the padding remains: 5 + 5 = 10.
    EXPECT_THAT(area().Size(), IsAbout(Vector2(10)));
    EXPECT_TRUE(FindWidget("FloatingFrame/hand") && !FindWidget("FloatingFrame/arrow"));
    barn.AddComponent<BoxCollider>();
    Frames();
    using WorldTouches::ScreenPoint;
    // The collider is picked up without another FrameShow. At scale 2 its corners lie 1 from the
    // centre on each axis, and the padding of 5 is taken off before comparing.
    EXPECT_THAT(area().Min() + 5.f, IsAbout(Vector2(ScreenPoint({-1, 0, 1}).x, ScreenPoint(Vector3(-1)).y)));
    EXPECT_THAT(area().Max() - 5.f, IsAbout(Vector2(ScreenPoint({1, 0, -1}).x, ScreenPoint(Vector3(1)).y)));
}

TEST_F(FloatingPointers, TheyKeepUpWithTheCameraAndAllocateNothing) {
    SceneObject& barn = SceneObject::Create("barn");
    FloatingGUI::ArrowShow(one, &barn, AxisUp);
    Input::Press({300, 200});
    for (float x : {300.f, 360.f, 420.f}) {
        Input::Move({x, 200});
        Frames();
        // One Frames call after each move the arrow must already be on the projected point; an
        // arrow placed before the camera moves would lag behind.
        EXPECT_THAT(OnScreen(one), IsAbout(WorldTouches::ScreenPoint(AxisUp)));
    }
    WorldTouches::Release();

    FloatingGUI::HandBegin(two, W("a"));
    FloatingGUI::HandAppend(two, &barn);
    FloatingGUI::FrameShow(three, W("b"));
    FloatingGUI::SetActive();
    // Time passes before the count starts, so that what is allocated on first use is not mistaken
    // for a steady cost.
    RunFor(12);
    EXPECT_EQ(Drawn(), "123");
    EXPECT_EQ(AllocationsIn([] { RunFor(3); }), 0u);
}

}
