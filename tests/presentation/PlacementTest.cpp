/*
 * Puts small scene components to work from JSON and checks where things end up after some frames:
 * billboards, sorting by depth, little motions, thrown objects, named targets and scenes loaded on
 * top. BuildCamera supplies the tagged camera that billboards and sorters go by. Some tests build
 * it after the component on purpose, because a component that woke first has to pick it up later.
 */
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scenes.h"
#include "presentation/behaviours/BezierPath.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "presentation/behaviours/ObjectParticle.h"
#include "presentation/sorting/AnimatableSortingOrder.h"
#include "support/GameTest.h"

namespace {

struct PlacementTest : GameTest {
    SceneObject& BuildCamera(std::string_view rotation = "[30, 45, 0]") {
        // The rotation is pasted in as JSON text, so it needs its brackets.
        return Build(Format(R"({"tag": "MainCamera", "camera": {}, "rotation": {0}})", rotation));
    }
    static bool Near(Vector3 a, Vector3 b) { return glm::distance(a, b) < 1e-3f; }
};

TEST_F(PlacementTest, ABillboardFacesACameraThatWakesAfterItAndKeepsItsMirror) {
    SceneObject& object = Build(R"({"billboard": {}, "scale": [-2, 2, 1]})");
    SceneObject& camera = BuildCamera();
    Frames();
    EXPECT_TRUE(Near(object.Forward(), camera.Forward()));
    // The authored −2 has become 2 by the time the billboard faces the camera. A −2 set afterwards
    // outlasts hiding and showing.
    EXPECT_EQ(object.LocalScale().x, 2);

    object.SetLocalScale({-2, 2, 1});
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_EQ(object.LocalScale().x, -2);

    // Keep::Local lets the parent's 90 degrees turn the billboard away from the camera. It must
    // face the camera again at once, as no frame runs before the check.
    object.SetParent(&Build(R"({"rotation": [0, 90, 0]})"), Keep::Local);
    EXPECT_TRUE(Near(object.Forward(), camera.Forward()));
    EXPECT_TRUE(Near(Build(R"({"billboard": {"Flip": true}})").Right(), -camera.Right()));
}

TEST_F(PlacementTest, RandomFlipsGoByThePlace) {
    auto& billboard = Build<Billboard>(R"({"billboard": {"FlipRandom": true}})");
    // Counts the flips among 40 neighbouring whole x positions. Flips depend on the place, so the
    // count is the same in each run, and the wide bounds only demand a mixture. The positions from
    // −41 to −2 give none.
    auto flipsAmong = [&](int first) {
        return std::ranges::count_if(std::views::iota(first, first + 40), [&](int x) {
            billboard.GetObject().SetPosition({x, 0, 0});
            return billboard.GetFlipped();
        });
    };
    EXPECT_THAT(flipsAmong(1), testing::AllOf(testing::Gt(5), testing::Lt(35)));
    EXPECT_EQ(flipsAmong(-41), 0);
}

TEST_F(PlacementTest, ARealtimeBillboardFollowsUprightAndRestsWhileNothingTurns) {
    SceneObject &camera = BuildCamera(), &parent = Build(R"({"children": [{"billboardRealtime": {}}]})");
    SceneObject& object = *parent.Children()[0];
    Frames();
    camera.SetEuler({20, 80, 35});
    Frames();
    // The camera's pitch and yaw are taken over, its roll of 35 is not.
    EXPECT_TRUE(Near(object.Euler(), {20, 80, 0}));
    // Only the parent turns here, so watching the camera alone would leave the billboard facing
    // the wrong way.
    parent.SetEuler({0, 140, 0});
    Frames();
    EXPECT_TRUE(Near(object.Forward(), camera.Forward()));
    // An unchanged version means that the placement wasn't even written again with equal values.
    uint32_t version = object.PlacementVersion();
    Frames(2);
    EXPECT_EQ(object.PlacementVersion(), version);
}

TEST_F(PlacementTest, SpritesAreSortedByDepthOnceThereIsACamera) {
    SceneObject& object = Build(R"({"spriteSorter": {}, "position": [7, 0, 7], "children": [
        {"spriteRenderer": {}, "position": [0, 0, 0.5]},
        {"children": [{"name": "gone", "spriteRenderer": {}}]}]})");
    SpriteRenderer& first = *object.GetComponentBelow<SpriteRenderer>();
    // These frames run without a camera, which the sorter must bear before it starts to sort.
    Frames(2);
    BuildCamera("[0, 0, 0]");
    Frames();
    // Depth is measured from the sorter and not from the camera: 0.5 behind it gives −0.5 × 1000 =
    // −500, and 2 in front gives 2000. The sorter's own z of 7 doesn't count.
    EXPECT_EQ(first.SortingOrder(), -500);

    // The sorter has already met this renderer, so it has to cope with one that disappears.
    DestroyNow(object.Children()[1]->Children()[0]);
    first.GetObject().SetLocalPosition({0, 0, -2});
    Frames(2);
    EXPECT_EQ(first.SortingOrder(), 2000);
    EXPECT_EQ(AllocationsIn([] { Frames(3); }), 0u);
}

TEST_F(PlacementTest, AGroupSorterHasItsOwnGroupWhileAChildHasOne) {
    BuildCamera("[0, 0, 0]");
    SceneObject& sorter = Build(R"({"sortingGroupSorter": {}, "sortingGroup": {}, "position": [0, 0, 9]})");
    Frames(2);
    // The authored group is taken away while no child has one, and is back as soon as such a child
    // is attached.
    EXPECT_FALSE(sorter.GetComponent<SortingGroup>());
    SceneObject& child = Build(R"({"children": [{"sortingGroup": {}, "position": [0, 0, 8.5]}]})");
    child.SetParent(&sorter);
    EXPECT_TRUE(sorter.GetComponent<SortingGroup>());
    RunFor(0.6);
    // The child keeps its place in the world, so it lies 9 − 8.5 = 0.5 in front of the sorter.
    EXPECT_EQ(child.GetComponentBelow<SortingGroup>()->SortingOrder(), 500);
    DestroyNow(child.Children()[0]);
    RunFor(0.6);
}

TEST_F(PlacementTest, AnAnimatableOrderStartsFromTheGroupAndDrivesBoth) {
    auto& order = Build<AnimatableSortingOrder>(
        R"({"animatableSortingOrder": {}, "spriteRenderer": {"sortingOrder": 1}, "sortingGroup": {"sortingOrder": 4}})");
    Frames();
    // The group's 4 wins over the renderer's 1 as the starting value.
    EXPECT_EQ(order.GetComponent<SpriteRenderer>()->SortingOrder(), 4);
    order.sortingLayer = -2.9f;
    Frames();
    // The fraction is cut off towards zero, so −2.9 gives −2 and not −3.
    EXPECT_EQ(order.GetComponent<SortingGroup>()->SortingOrder(), -2);
}

TEST_F(PlacementTest, SmallMotions) {
    SceneObject& root = Build(R"({"bezierPath": {}, "children": [
        {"name": "beam", "lookAtRealtime": {"Target": "#sails"}},
        {"name": "sails", "position": [3, 0, 0], "rotator": {"RotationSpeed": 90},
         "transformResetter": {"ResetRotation": true}},
        {"name": "tuft", "randomOffset": {"MaxOffset": [1, 0, 1]}}]})");
    SceneObject &beam = *root.FindChild("beam"), &sails = *root.FindChild("sails"), &tuft = *root.FindChild("tuft");
    Frames(60);
    // The beam stands at the origin and its forward unit reaches the target 3 units away, so it is
    // stretched as well as turned.
    EXPECT_TRUE(Near(beam.ToWorld(AxisForward), sails.Position()));
    EXPECT_TRUE(Near(sails.Euler(), {0, 0, 90}));
    sails.SetActive(false);
    sails.SetActive(true);
    EXPECT_TRUE(Near(sails.Up(), AxisUp));
    // The offset is applied once, and then its component removes itself.
    EXPECT_TRUE(tuft.Components().empty());
    EXPECT_TRUE(tuft.Position().x != 0 && tuft.Position().y == 0);
    EXPECT_EQ((*root.GetComponent<BezierPath>())[1], sails.Position());
}

TEST_F(PlacementTest, AThrownObjectFadesAwayOrComesToRest) {
    // A Ref turns false when its object is destroyed, which a plain reference couldn't show.
    Ref<SpriteRenderer> mortal = &Build<SpriteRenderer>(R"({"spriteRenderer": {}, "objectParticle": {"Life": 2}})");
    auto& lasting = Build<SpriteRenderer>(R"({"position": [0, 1, 0], "spriteRenderer": {},
        "objectParticle": {"UseBounce": true, "Gravity": [0, -5, 0]}})");
    RunFor(1.45);
    EXPECT_EQ(mortal->GetColor().a, 1);
    RunFor(0.3);
    // The fade fills the last half second of a life of 2: at 1.75 s, 0.25 / 0.5 = 0.5 is left.
    EXPECT_NEAR(mortal->GetColor().a, 0.5, 0.1);
    RunFor(0.35);
    EXPECT_FALSE(mortal);
    ASSERT_TRUE(RunUntil([&] { return !lasting.GetComponent<ObjectParticle>(); }));
    EXPECT_NEAR(lasting.GetObject().Position().y, 0, 0.01);
    EXPECT_EQ(lasting.GetColor(), Color::White);
}

TEST_F(PlacementTest, TargetsAreListedWhileTheyAreShown) {
    EXPECT_EQ(DynamicTarget::Find("well"), nullptr);
    auto& target = Build<DynamicTarget>(R"({"dynamicTarget": {"Name": "well"}})");
    const DynamicTarget::List* wells = DynamicTarget::Find("well");
    DynamicTarget& second = Instantiate(target);
    EXPECT_THAT(*wells, testing::ElementsAre(&target, &second));
    // The name changes while the target is still listed under the old one; hiding must
    // nevertheless take it out of the "well" list.
    target.Name = "pump";
    target.GetObject().SetActive(false);
    DestroyNow(&second.GetObject());
    // The list stays at its address when it runs empty, so a pointer to it can be kept.
    EXPECT_TRUE(DynamicTarget::Find("well") == wells && wells->empty() && DynamicTarget::Existing().empty());
}

TEST_F(PlacementTest, FurtherScenesAreLoadedOnce) {
    // Lake names itself in its own loader, so without a check it would go on loading copies of
    // itself.
    Data("scenes/Lake.json", R"({"children": [{"sceneAddLoader": {"Scenes": [{"Name": "Lake"}]}}]})");
    Data("scenes/Hill.json", "{}");
    StartGame(
        R"({"children": [{"sceneAddLoader": {"Scenes": [{"Name": "Hill", "IsAsync": true}, {"Name": "Lake"}]}}]})");
    EXPECT_EQ(Scenes::Roots("Lake").size(), 1u);
    Frames(2);
    EXPECT_TRUE(Scenes::IsLoaded("Hill"));
}

}
