/*
 * Checks who may act while parts of the game are locked. Callers register blocks and permissions
 * under an object of their own, and the restrictions in force are the sum of the blocks less what
 * the permissions lift. A permission can also name objects, which CheckClickAllowed then lets
 * through despite a block on clicks. The last tests carry this on to real touches on the interface
 * and to the queue of delayed actions.
 */
#include "CameraTest.h"
#include "Marker.h"
#include "core/time/Delay.h"
#include "engine/ui/Button.h"

namespace {

using RestrictionsTest = CameraTest;
using enum GameCamera::Restrictions;

bool TakesTap(SceneObject& object) {
    // A local copy, because CheckClickAllowed takes the pointer by reference and may redirect it.
    SceneObject* target = &object;
    return GameCamera::CheckClickAllowed(target, false);
}

TEST_F(RestrictionsTest, BlocksAddUpAndPermissionsLiftThem) {
    SceneObject &tutorial = Thing(), &tool = Thing(), &window = Thing();
    GameCamera::OnUpdateRestrictions.Add<[] { heard.push_back("changed"); }>();
    GameCamera::Unblock(&tool);
    GameCamera::Allow(&tool, None);
    GameCamera::UpdateRestrictions(&tool);
    EXPECT_THAT(Heard(), IsEmpty());

    GameCamera::Block(&tutorial, Everything);
    GameCamera::Block(&tool, Move);
    GameCamera::Allow(&window, Clicks | UI);
    EXPECT_EQ(GameCamera::GetRestrictions(), Zoom | Move);
    // A second permission from the same caller replaces its first, so the block on UI is back in
    // force.
    GameCamera::Allow(&window, Clicks);
    EXPECT_EQ(GameCamera::GetRestrictions(), Zoom | Move | UI);
    GameCamera::Unblock(&tutorial);
    // The tool's own block on Move outlasts the tutorial's.
    EXPECT_EQ(GameCamera::GetRestrictions(), Move);
    GameCamera::Unblock(true);
    EXPECT_EQ(GameCamera::GetRestrictions(), None);
    // One for each call since the list was emptied. The three calls before that changed nothing
    // and were silent.
    EXPECT_EQ(Heard().size(), 6u);
}

TEST_F(RestrictionsTest, ADeadCallerIsDroppedByTheNextChange) {
    SceneObject& dying = Thing();
    GameCamera::Block(&dying, Move);
    GameCamera::Allow(&dying, Zoom);
    DestroyNow(&dying);
    // Destroying the caller does not lift its block by itself.
    EXPECT_EQ(GameCamera::GetRestrictions(), Move);

    Log::OnLine.Add<[](const LogLine& line) { heard.push_back(line.message); }>();
    GameCamera::Block(&Thing(), Zoom);
    GameCamera::UpdateRestrictions();
    // Both entries of the dead caller are gone: its block no longer adds Move, and its permission
    // does not lift the new block on Zoom.
    EXPECT_EQ(GameCamera::GetRestrictions(), Zoom);
    EXPECT_THAT(Heard(), ElementsAre("Permission owner got destroyed!"));
}

TEST_F(RestrictionsTest, AllowedObjectsFollowTheirGettersAndLiveLists) {
    SceneObject &step = Thing(), &first = Thing(), &second = Thing(), &listed = Thing();
    auto marker = Make<Marker>();
    GameCamera::Objects targets;
    GameCamera::Block(&step, Clicks);
    GameCamera::Allow(
        &step, None, [&] { return targets; }, [&] { return GameCamera::Getters{marker.Get()}; });
    EXPECT_FALSE(TakesTap(first));
    // The marker announces its new object, so the permission follows without a call to
    // UpdateRestrictions.
    marker->SetView(&first);
    EXPECT_TRUE(TakesTap(first));
    marker->SetView(&second);
    EXPECT_FALSE(TakesTap(first));
    EXPECT_TRUE(TakesTap(second));

    targets.push_back(&listed);
    // A plain list announces nothing, so the permission has to be told to ask for it again.
    GameCamera::UpdateRestrictions(&step);
    EXPECT_TRUE(TakesTap(listed));
    GameCamera::Disallow(&step);
    EXPECT_FALSE(TakesTap(second));
    // A subscription left behind would go on calling for a permission that has ended.
    EXPECT_TRUE(marker->OnGameObjectChanged.IsEmpty());
}

TEST_F(RestrictionsTest, ATapIsPermittedAsTappedThenRedirectedOrCancelled) {
    SceneObject &yard = Thing(), &animal = SceneObject::Create("animal", &yard);
    GameCamera::Block(&yard, Clicks);
    GameCamera::Allow(&yard, None, animal);
    GameCamera::ClickTransfer
        .Add<[](SceneObject*& target, bool isLongPress) { target = isLongPress ? nullptr : target->Parent(); }>();
    GameCamera::ClickTransfer.Add<[] { heard.push_back("second hook"); }>();

    SceneObject* target = &animal;
    EXPECT_TRUE(GameCamera::CheckClickAllowed(target, false));
    // The permission is judged for the animal that was tapped. The yard it is redirected to needs
    // none of its own.
    EXPECT_EQ(target, &yard);
    target = &animal;
    EXPECT_FALSE(GameCamera::CheckClickAllowed(target, true));
    // Heard once for two calls: when the first hook cancels the target, the second is not run.
    EXPECT_THAT(Heard(), ElementsAre("second hook"));
}

TEST_F(RestrictionsTest, ABlockedTouchReachesNeitherTheInterfaceNorTheWorld) {
    auto screenWithButton = [&](int order) -> SceneObject& {
        SceneObject& screen = Build(Format(R"({ "use": "widgets/Screen", "canvas": { "sortingOrder": {0} },
            "children": [{ "use": "widgets/Button" }] })",
                                           order));
        screen.GetComponentBelow<Button>()->AddListener(Callback<>([order] { heard.push_back(Format("{0}", order)); }));
        return screen;
    };
    SceneObject& below = screenWithButton(0);
    screenWithButton(1);
    auto tapAt = [](Vector2 position) { return Tap(position), Heard(); };
    Frames();
    EXPECT_THAT(tapAt({800, 450}), ElementsAre("press", "1"));

    GameCamera::Block(&below, UI);
    // The blocked button still stops the touch, so no tap falls through to the world behind it.
    EXPECT_THAT(tapAt({800, 450}), ElementsAre("press"));
    EXPECT_THAT(tapAt({100, 100}), ElementsAre("press", "end charge", "tap"));
    GameCamera::Allow(&below, None, below);
    // The permitted screen gets the tap although the other one lies above it.
    EXPECT_THAT(tapAt({800, 450}), ElementsAre("press", "0"));
}

TEST_F(RestrictionsTest, QueuedActionsWaitForTheInterface) {
    GameCamera::Block(UI);
    Delay::CallInQueue(Callback<>([] { heard.push_back("ran"); }));
    RunFor(1);
    EXPECT_THAT(Heard(), IsEmpty());
    GameCamera::Unblock();
    RunFor(0.2);
    EXPECT_THAT(Heard(), ElementsAre("ran"));
}

}
