/*
 * Tests the bubbles that hang over things of the world. An anchor, the BubbleNode, holds groups
 * under keys, shows one of them at a time, and each group lays out its bubbles. The first fixture
 * starts a small scene with two templates of its own, so that hiding takes a known time; the later
 * tests start the game's own service template. Most tests let time run in between and then compare
 * poses, counts or references: a Ref that turns false shows that its object is gone. The times are
 * chosen around two lengths, a second for the fan and half a second for the slow hide.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleFill.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/BubbleObstacle.h"
#include "camera/bubbles/BubbleText.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/Materials.h"
#include "support/GameTest.h"
#include "support/WorldTouches.h"
#include "ui/windows/GUIManager.h"
#include "world/map/MapPicking.h"

namespace {

class Counter : public Object {
public:
    void Count() { ++times; }
    int times = 0;
};

// The default arc, a type "Icon" that hides at once, and a type "Drop" that takes half a second.
class BubblesTest : public GameTest {
protected:
    // The templates have to be stored before StartGame, because its scene names them.
    void SetUp() override {
        Data("templates/test/Plain.json", R"({ "bubbleIcon": { "icon": "#icon" },
            "children": [ { "name": "icon", "spriteRenderer": {} } ] })");
        // Builds on Plain and adds an animator: the Hide trigger leads to a clip of 0.5 seconds,
        // and that is how long a Drop takes to go. Plain has no animator, so an Icon has nothing
        // to wait for.
        Data("templates/test/Fading.json", R"({ "use": "test/Plain", "bubbleIcon": { "animations": "#" },
            "animator": { "controller": { "parameters": { "Hide": "trigger" },
                "states": { "idle": null, "gone": { "clip": { "length": 0.5 } } },
                "transitions": [ { "to": "gone", "when": "Hide" } ] } } })");
        // The odd entries are meant: the null, the second bubbles/Progress and the type Zzz that
        // leads to a text template are what TemplatesAreFoundByTypeOrByTheirExactClass looks at.
        StartGame(R"({ "children": [ { "parts": ["EventSystem"] }, { "use": "camera/WorldCamera" },
            { "bubbles": { "bubblesByEnum": { "Icon": "test/Plain", "Drop": "test/Fading", "Zzz": "bubbles/Text" },
                           "prefabs": [ "bubbles/Progress", null, "bubbles/Text", "bubbles/Progress" ] } } ] })");
        WorldTouches::LookAt({});
        house = &SceneObject::Create("house");
        node = Bubbles::GetBubbleNode(house);
    }

    // Gives a plain pointer. A test that outlives the group, by removing or replacing it, has to
    // put it into a Ref.
    BubbleGroup* Group(const BubbleKey& key, int count, BubbleType type = BubbleType::Icon, int priority = 0) {
        BubbleGroup* group = node->GroupAdd(key, priority);
        for (int i = 0; i < count; ++i) group->AddPrefab(type);
        return group;
    }
    static void ExpectPose(const Bubble& bubble, Vector2 position, float angle) {
        EXPECT_NEAR(bubble.GetObject().LocalPosition().x, position.x, 0.001);
        EXPECT_NEAR(bubble.GetObject().LocalPosition().y, position.y, 0.001);
        // The difference is taken around the circle, so 340 and -20 count as the same angle.
        EXPECT_NEAR(DeltaAngle(bubble.Rotation(), angle), 0, 0.01);
    }

    Ref<SceneObject> house;
    Ref<BubbleNode> node;
};

TEST_F(BubblesTest, TheAnchorIsMadeOnceAtAnOffsetOfTheWorld) {
    // An anchor that exists already is returned where it is, whatever offset is asked for, and
    // asking for the anchor of an anchor gives itself.
    EXPECT_EQ(Bubbles::GetBubbleNode(house, {0, 9, 0}), node.Get());
    EXPECT_EQ(Bubbles::GetBubbleNode(&node->GetObject()), node.Get());
    EXPECT_NEAR(node->GetObject().Euler().y, 45, 0.01);

    SceneObject& large = Build(R"({ "scale": 2, "position": [1, 0, 0] })");
    // The offset of 2.65 is measured in the world: under a parent of scale 2 the local height has
    // to be half of it, 1.325.
    EXPECT_LT(glm::distance(Bubbles::GetBubbleNode(&large)->GetObject().Position(), {1, 2.65f, 0}), 0.001);
    SceneObject& poppingIn = Build(R"({ "scale": 0 })");
    // A scale of 0 cannot be divided out, so here the offset is taken as the local position.
    EXPECT_EQ(Bubbles::GetBubbleNode(&poppingIn)->GetObject().LocalPosition(), Vector3(0, 2.65f, 0));
    SceneObject& authored = Build(R"({ "children": [ { "name": "bubble node", "position": [0, 7, 0] } ] })");
    EXPECT_EQ(Bubbles::GetBubbleNode(&authored)->GetObject().Position().y, 7);
}

TEST_F(BubblesTest, ShownBubblesFanOutOverASecondAndKeepTheirPicturesUpright) {
    auto& bubbles = Group("ind", 3)->GetBubbles();
    RunFor(0.25);
    // Its final place is at the left, at -0.684, so a positive x shows the swing the other way.
    EXPECT_GT(bubbles[0]->GetObject().LocalPosition().x, 0) << "it backs away first";
    RunFor(0.85);
    // The places lie on a circle of radius 2, 20 degrees apart and centred on the anchor. At 20
    // degrees x is 2 * sin 20 = 0.684 and y is 2 * (cos 20 - 1) = -0.1206.
    ExpectPose(*bubbles[0], {-0.684f, -0.1206f}, -20);
    ExpectPose(*bubbles[1], {}, 0);
    ExpectPose(*bubbles[2], {0.684f, -0.1206f}, 20);
    EXPECT_LT(glm::distance(bubbles[2]->GetObject().FindChild("icon")->Up(), node->GetObject().Up()), 0.001);

    bubbles[0]->Remove();
    Frames(3);
    // Two bubbles are left, so the former middle one is now the first and belongs at -10 degrees.
    // Three frames are too few for it to get there; hiding the anchor finishes the move at once.
    node->SetHidden(true);
    ExpectPose(*bubbles[0], {-0.3473f, -0.0304f}, -10);
}

TEST_F(BubblesTest, TheHighestAndThenNewestGroupIsShownAndAWaitingOneIsLaidOutAtOnce) {
    // The urgent group wins by its priority of 5. The other two are equal at 0, so the newer will
    // come before the older.
    Ref<BubbleGroup> urgent = Group("urgent", 1, BubbleType::Icon, 5), older = Group(nullptr, 1), newer = Group("x", 2);
    newer->SetBubblePositions([](int index, int count) { return BubblePose{{index, count}, 5}; });
    Counter shown;
    newer->OnShow.Add<&Counter::Count>(&shown);
    EXPECT_EQ(node->GroupGetActive(), urgent.Get());
    EXPECT_EQ(Bubbles::GetBubbles<BubbleIcon>(house).size(), 1);
    // With false the waiting groups count as well: 1 + 1 + 2 = 4.
    EXPECT_EQ(Bubbles::GetBubbles<BubbleIcon>(house, false).size(), 4);

    Bubbles::Hide(house);
    Frames();
    EXPECT_FALSE(urgent);
    EXPECT_EQ(shown.times, 1);
    // The pose comes from the function set above, with index 1 of 2. It is reached without the
    // second of fanning out, since the group was laid out while it waited.
    ExpectPose(*newer->GetBubbles()[1], {1, 2}, 5);
    EXPECT_FALSE(older->GetObject().IsActive());

    // Emptied by somebody else.
    for (Bubble* bubble : newer->GetBubbles<Bubble>()) Destroy(&bubble->GetObject());
    // The group notices by itself that its bubbles are gone, and the next one takes its turn.
    Frames();
    EXPECT_FALSE(newer);
    EXPECT_TRUE(older->GetObject().IsActive());
    EXPECT_EQ(node->GroupFind(nullptr), older.Get());
}

TEST_F(BubblesTest, AGroupIsReplacedUnderItsKeyWithoutShowingAnotherInBetween) {
    Counter lesserShown, key;
    Group("lesser", 1, BubbleType::Icon, -1)->OnShow.Add<&Counter::Count>(&lesserShown);
    Ref<BubbleGroup> old = Group(&key, 2, BubbleType::Drop);
    // With false as its last argument GroupAdd hands back the group under that key and leaves its
    // priority at 0 instead of 9.
    EXPECT_EQ(node->GroupAdd(&key, 9, false), old.Get());
    EXPECT_EQ(old->Priority(), 0);

    // The old group has slow bubbles, yet it is gone when ShowCustom returns. If the anchor were
    // without it for a moment, the lesser group would be shown and its counter would tell.
    Ref<BubbleGroup> fresh = Bubbles::ShowCustom(house, &key, {Bubbles::BPrefab(BubbleType::Icon)});
    EXPECT_FALSE(old);
    Frames(2);
    EXPECT_EQ(Bubbles::Get(house, &key), fresh.Get());
    EXPECT_EQ(node->GroupGetActive(), fresh.Get());
    EXPECT_EQ(lesserShown.times, 0);
}

TEST_F(BubblesTest, AHideIsCalledOffByAShowAndFinishedWhenItsAnchorIsHidden) {
    Ref<Bubble> bubble = Group("medal", 1, BubbleType::Drop)->GetBubbles()[0];
    Frames(2);
    bubble->Hide();
    RunFor(0.2);
    // The hide still has 0.3 seconds to go. The full second afterwards is long enough to reveal
    // one that was not called off.
    bubble->Show();
    EXPECT_FALSE(bubble->IsHiding());
    RunFor(1);
    EXPECT_TRUE(bubble->IsActiveAndEnabled());

    bubble->Hide();
    RunFor(0.2);
    // Hiding the anchor ends the running hide at once, so the bubble stays away when the anchor
    // returns, until Show is called again.
    node->SetHidden(true);
    node->SetHidden(false);
    EXPECT_FALSE(bubble->IsActiveAndEnabled());
    bubble->Show();
    RunFor(1);
    EXPECT_TRUE(bubble->IsActiveAndEnabled());
}

TEST_F(BubblesTest, ARemovedGroupHidesItsBubblesOneAfterAnother) {
    Ref<BubbleGroup> group = Group("ind", 3, BubbleType::Drop);
    RoutineHandle removal = group->RemoveGroup();
    // Just short of the half second that the first bubble needs, so all three still count. From
    // then on one goes in every six frames, and the group and the removal end with the last.
    RunFor(0.45);
    for (int left : {3, 2, 1}) {
        ASSERT_TRUE(group);
        EXPECT_EQ(group->Count(), left);
        EXPECT_TRUE(removal);
        Frames(6);
    }
    EXPECT_FALSE(group);
    EXPECT_FALSE(removal);
    EXPECT_EQ(node->Count(), 0);
}

TEST_F(BubblesTest, ABubbleOnItsWayTakesANewPlaceAndASecondRemovalJoinsTheFirst) {
    BubbleGroup* group = Group("ind", 2, BubbleType::Drop);
    Ref<Bubble> left = group->GetBubbles()[0];
    // Half of the fan's second has passed when the third bubble comes. The left one was on its way
    // to -10 degrees and has to end at -20 instead.
    RunFor(0.5);
    group->AddPrefab(BubbleType::Drop);
    RunFor(1.1);
    ExpectPose(*left, {-0.684f, -0.1206f}, -20);

    left->Remove();
    RunFor(0.3);
    // A second removal that started afresh would end at 0.3 + 0.5 = 0.8 seconds. At 0.6 the bubble
    // must already be gone.
    left->Remove();
    RunFor(0.3);
    EXPECT_FALSE(left);
}

TEST_F(BubblesTest, ANewBubbleKeepsAGroupThatIsBeingRemoved) {
    // Both kinds matter: the old Drops are still fading when the new bubble comes, while the Icons
    // hide at once. Either way the new one ends alone in the middle.
    for (BubbleType type : {BubbleType::Drop, BubbleType::Icon}) {
        Ref<BubbleGroup> group = Group("ind", 2, type);
        group->RemoveGroup();
        Ref<Bubble> fresh = group->AddPrefab(type);
        RunFor(2);
        ASSERT_TRUE(fresh);
        EXPECT_EQ(group->Count(), 1);
        ExpectPose(*fresh, {}, 0);
    }
}

TEST_F(BubblesTest, AGroupThatIsHiddenWhileBeingRemovedGoes) {
    Ref<BubbleGroup> group = Group("ind", 2, BubbleType::Drop);
    Bubbles::Hide(house, "ind", 30);
    // The newer group of equal priority takes the place of the one that is fading, which then must
    // go without waiting for its animation.
    Group("other", 1);
    Frames();
    EXPECT_FALSE(group);
}

TEST_F(BubblesTest, GroupsThatWereNeverShownLeaveNothingBehind) {
    Group("top", 1, BubbleType::Icon, 1);
    // Both groups lie below the top one and never had their turn, so no animation can bring their
    // removal to an end. One is removed, the other loses its bubble.
    Group("removed", 1)->RemoveGroup();
    DestroyNow(&Group("emptied", 1)->GetBubbles()[0]->GetObject());
    Frames();
    EXPECT_FALSE(node->GroupFind("removed"));
    node->GroupRemove("top");
    Frames();
    EXPECT_EQ(node->Count(), 0);
}

TEST_F(BubblesTest, AllAnchorsHideWithTheirPartOfTheInterface) {
    struct Resubscriber : Counter {
        // Subscribes again from within the call. That works only if a firing uses up its listeners
        // and leaves out those added meanwhile, or it would never end.
        void Again() { Count(), node->OnHidden.Add<&Resubscriber::Again>(this); }
        Ref<BubbleNode> node;
    } again;
    Counter once;
    again.node = node;
    node->OnHidden.Add<&Counter::Count>(&once);
    node->OnHidden.Add<&Resubscriber::Again>(&again);

    // Another part of the interface leaves the bubbles alone.
    GUIManager::OnUIVisibilityChanged("Main", false);
    EXPECT_TRUE(node->GetObject().IsActive());
    GUIManager::OnUIVisibilityChanged("Bubbles", false);
    // Made while the bubbles are hidden, this anchor has to start hidden too.
    BubbleNode* late = Bubbles::GetBubbleNode(&SceneObject::Create("barn"));
    EXPECT_FALSE(node->GetObject().IsActive() || late->GetObject().IsActive());
    GUIManager::OnUIVisibilityChanged("Bubbles", true);
    EXPECT_TRUE(node->GetObject().IsActive() && late->GetObject().IsActive());
    node->SetHidden(true);
    // The anchor was hidden twice, once with the interface and once by SetHidden. The plain
    // listener heard the first, the one that subscribes again heard both.
    EXPECT_EQ(once.times, 1);
    EXPECT_EQ(again.times, 2);

    // The next game in the same process begins with all of them.
    GUIManager::OnUIVisibilityChanged("Bubbles", false);
    SceneObject::Create("next").AddComponent<Bubbles>();
    EXPECT_TRUE(Bubbles::GetBubbleNode(&SceneObject::Create("mill"))->GetObject().IsActive());
}

void Double(float& scale) { scale *= 2; }

TEST_F(BubblesTest, GroupsGrowWithTheZoomAndUndoAMirror) {
    SceneObject& group = Group("ind", 1)->GetObject();
    GameCamera::Instance()->SetZoom(0.5f);
    house->SetLocalScale({-1, 1, 1});
    Frames();
    // At a zoom of 0.5 the scale is 1.5. The house is mirrored in x, so the group is mirrored once
    // more and its pictures read the right way round.
    EXPECT_LT(glm::distance(group.LocalScale(), {-1.5f, 1.5f, 1.5f}), 0.001);
    Bubbles::ModifyBubbleScale.Add<&Double>();
    Frames();
    // The listener gets the scale by reference and may change it: 1.5 * 2 = 3.
    EXPECT_FLOAT_EQ(group.LocalScale().y, 3);
}

TEST_F(BubblesTest, TemplatesAreFoundByTypeOrByTheirExactClass) {
    BubbleGroup* group = node->GroupAdd("ind");
    EXPECT_FALSE(group->AddPrefab<BubbleIcon>());
    EXPECT_TRUE(TookOneError("duplicate prefab of type BubbleFill"));
    // Zzz leads to the text template, which is no ExBubbleIcon, and Clock has no entry at all.
    // Neither failure may leave a bubble behind in the group.
    EXPECT_FALSE(ExBubbleIcon::Icon(group, nullptr, BubbleType::Zzz));
    EXPECT_FALSE(group->AddPrefab(BubbleType::Clock));
    EXPECT_EQ(group->Count(), 0);

    BubbleText* text = group->AddPrefab<BubbleText>();
    // Both bonuses are exact halves of a percent, 12.5 and 37.5, and halves go to the even number:
    // 12 and 38.
    for (auto [bonus, shown] : {std::pair{0.125f, "+12%"}, {0.375f, "+38%"}}) {
        text->Set(bonus);
        EXPECT_EQ(text->GetObject().GetComponentBelow<Text>()->GetText(), shown);
    }
    BubbleFill* fill = group->AddPrefab<BubbleFill>();
    fill->Set(0.25f);
    EXPECT_EQ(fill->GetObject().FindChild("body/face/fill")->GetComponent<Image>()->FillAmount(), 0.25f);
}

TEST_F(BubblesTest, ASpriteRendererShowsPictureModeAndProgress) {
    auto& fill = Build<BubbleFill>(R"({ "active": false, "bubbleFill": { "icon": "#" },
                                        "spriteRenderer": { "size": [1, 1] } })");
    auto& renderer = *fill.GetComponent<SpriteRenderer>();
    fill.Set(&Sprite::Get("bread"), 0.5f);
    EXPECT_TRUE(fill.IsActiveAndEnabled());
    EXPECT_EQ(fill.GetSprite(), &Sprite::Get("bread"));
    // A progress of one half cuts the width of 1 to 0.5 and leaves the height.
    EXPECT_EQ(renderer.Size(), Vector2(0.5f, 1));
    fill.Set(fill.GetSprite(), SpriteMode::Grayscale);
    EXPECT_EQ(&renderer.SharedMaterial(), Materials::Get(MaterialType::Grayscale));
}

TEST_F(BubblesTest, WithoutTheServiceNothingIsShown) {
    // From here on the static functions have no instance to ask. They have to give null or an
    // empty list, and HideAll must simply return.
    DestroyNow(Bubbles::Instance());
    EXPECT_FALSE(Bubbles::ShowCustom(house, {}));
    EXPECT_TRUE(Bubbles::GetBubbles<Bubble>(house).empty());
    Bubbles::HideAll(house);
}

using GameBubblesTest = GameTest;

TEST_F(GameBubblesTest, EveryTypeIsFoundByAFingerBobsWithoutAllocatingAndHides) {
    StartGame(R"({ "children": [ { "parts": ["EventSystem"] }, { "use": "camera/WorldCamera" },
                                 { "use": "services/Bubbles" } ] })");
    WorldTouches::LookAt({});
    SceneObject& house = Build(R"({ "layer": "Clickable", "boxCollider": { "size": [3, 12, 3] } })");
    // Goes by number up to QuestNote, so a type numbered above it would not be tried.
    for (int type = 0; type <= BubbleType::QuestNote.Value(); ++type) {
        if (type == BubbleType::Animal.Value()) continue;  // shows only when it visits an animal
        Ref<BubbleGroup> group = Bubbles::GetBubbleNode(&house)->GroupAdd("ind");
        Bubble* bubble = group->AddPrefab(BubbleType(type));
        ASSERT_TRUE(bubble) << type;
        RunFor(1.2);
        // By now the bubble has arrived and merely bobs, which has to do without the heap in every
        // frame.
        EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0) << type;
        Vector2 middle = WorldTouches::ScreenPoint(bubble->GetObject().FindChild("body/face")->Position());
        // The tall collider of the house competes for the same finger, and the bubble has to win.
        EXPECT_EQ(MapPicking::GetScreenPointObject(GameCamera::GetCamera()->ScreenToRay(middle), 0),
                  &bubble->GetObject());
        EXPECT_TRUE(bubble->Remove());
        RunFor(0.3);
        EXPECT_FALSE(group) << type;
    }
}

TEST_F(GameBubblesTest, WhatIsUnderTheDisplaysButtonsComesOutWholeOrIsNotShown) {
    StartGame(R"({ "children": [ { "parts": ["EventSystem"] }, { "use": "camera/WorldCamera" },
                                 { "use": "services/Bubbles" } ] })");
    WorldTouches::LookAt({});
    SceneObject& house = SceneObject::Create("house");
    const SceneObject& bubble =
        Bubbles::GetBubbleNode(&house)->GroupAdd("ind")->AddPrefab(BubbleType::Icon)->GetObject();
    auto seen = [&] { return Frame::Of(*bubble.FindChild("body/face/round")).ScreenRect(); };
    RunFor(1.2);
    // Taken once the bubble has come to rest, as the measure for the buttons and for its return.
    const Rect home = seen();

    // From the middle of its home, in its widths.
    struct Case {
        const char* where;
        std::vector<Rect> buttons;
        bool isShown;
    };
    // The first button covers the right half of the bubble. The second pair leaves a gap from -0.3
    // to 0.3, narrower than the bubble, so it has to leave the row. The third reaches four widths
    // to every side, too far to come out.
    for (const Case& example : {Case{"half under one", {{0, -0.5f, 3, 1}}, true},
                                Case{"between two", {{-3.3f, -0.5f, 3, 1}, {0.3f, -0.5f, 3, 1}}, true},
                                Case{"far from any edge", {{-4, -4, 8, 8}}, false}}) {
        SCOPED_TRACE(example.where);
        SceneObject& display = Build(R"({ "use": "widgets/Screen" })");
        std::vector<Rect> places;
        for (const Rect& button : example.buttons) {
            const Vector2 corner = home.Center() + button.Min() * home.width, size = button.Size() * home.width;
            places.push_back({corner.x, corner.y, size.x, size.y});
            Frame& frame = SceneObject::Create("button", &display).AddComponent<Frame>();
            frame.SetAnchors({Vector2(0), Vector2(0)});
            frame.SetPivot(Vector2(0));
            // The places are in pixels but a frame takes units of the canvas, hence the division.
            // With anchors and pivot at zero the position is the lower corner.
            frame.SetSize(size / Canvas::ScaleFactor());
            frame.SetAnchoredPosition(corner / Canvas::ScaleFactor());
            frame.GetObject().AddComponent<BubbleObstacle>();
        }
        RunFor(1);
        const Ray ray = Camera::Main()->ScreenToRay(seen().Center());
        EXPECT_EQ(MapPicking::GetScreenPointObject(ray, 0) == &bubble, example.isShown);
        // Exactly one of the two must hold: a bubble that is shown touches no button, and one that
        // is not still lies under it.
        for (const Rect& place : places) EXPECT_NE(place.Overlaps(seen()), example.isShown);
        // The buttons must be gone before the next case, which measures from the same home.
        DestroyNow(&display);
        RunFor(1);
        EXPECT_LT(glm::distance(seen().Center(), home.Center()), 8) << "It hangs where it belongs again";
    }
}

}
