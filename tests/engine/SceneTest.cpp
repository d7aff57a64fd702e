/*
 * Checks the life of scene objects: the order of their hooks, what hooks may do to their own
 * object, placement under parents, ray casts and pooling. Teller adds each hook it gets to the
 * shared string told and then calls onHook, through which a test can act in the middle of a hook.
 * Told() returns the string and empties it, so each check sees only what came since the last one.
 */
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Templates.h"
#include "support/GameTest.h"

namespace sample {

static std::string told;
static std::function<void(Component&, std::string_view)> onHook;

class Teller : public Component, public ISpawnable {
    OBJECT(Teller, Component)

    void Tell(std::string_view hook) {
        told += Format("{0}.{1} ", GetObject().Name(), hook);
        // Comes after the line is noted, so a hook that throws or destroys its object is still on
        // record. Nothing may follow it here, as the teller may be gone by then.
        if (onHook) onHook(*this, hook);
    }
    void OnWake() override { Tell("wake"); }
    void OnEnable() override { Tell("enable"); }
    void OnStart() override { Tell("start"); }
    void OnFrame() override { Tell("frame"); }
    void OnLateFrame() override { Tell("late"); }
    void OnDisable() override { Tell("disable"); }
    void OnDestroy() override { Tell("destroy"); }
    void OnSpawned(Pool&) override { Tell("spawned"); }
    void OnDespawned() override { Tell("despawned"); }
};
FIELDS(Teller)

class Spinner : public Component {
    OBJECT(Spinner, Component)

    void OnStart() override { StartRoutine(Blink()); }
    void OnFrame() override { GetObject().Rotate({0, 1, 0}); }
    Routine Blink() {
        // Needs a first child, which is looked up only once. The loop has no end: the child is
        // switched on or off every 0.05 seconds for as long as the routine lives.
        for (SceneObject& child = *GetObject().Children()[0];; co_await Seconds(0.05))
            child.SetActive(!child.IsActive());
    }
};
FIELDS(Spinner)

}

using namespace sample;

namespace {

struct SceneTest : GameTest {
    // The callback may refer to a test's local variables. This runs before the base class's
    // destructor, so hooks called from there no longer reach it.
    ~SceneTest() override { onHook = nullptr; }
    static std::string Told() { return std::exchange(told, {}); }
    Ref<SceneObject> BuildPair() {
        return &Build(R"({"parts": ["sample::Teller"], "set": {".name": "a"},
                          "children": [{"name": "b", "parts": ["sample::Teller"]}]})");
    }
    static void When(std::string hook, std::function<void(SceneObject&)> act) {
        // There is one callback at a time, so a new When replaces the last. It copies the hook's
        // name and the action, since it outlives this call.
        onHook = [=](Component& c, std::string_view now) {
            if (Format("{0}.{1}", c.GetObject().Name(), now) == hook) act(c.GetObject());
        };
    }
};

MATCHER_P(IsNear, expected, "") { return glm::distance(arg, expected) < 1e-3f; }

}

TEST_F(SceneTest, HooksComeInTheirOrder) {
    Ref<SceneObject> a = BuildPair();
    // Waking and enabling finish one object before its child has its turn, while start, frame and
    // late each go through both objects before the next begins.
    EXPECT_EQ(Told(), "a.wake a.enable b.wake b.enable ");
    Frames();
    EXPECT_EQ(Told(), "a.start b.start a.frame b.frame a.late b.late ");
    // The hidden frame brings no hooks, and showing the object again doesn't start it a second
    // time.
    a->SetActive(false);
    Frames();
    a->SetActive(true);
    EXPECT_EQ(Told(), "a.disable b.disable a.enable b.enable ");
    a->GetComponent<Teller>()->SetEnabled(false);
    // Destroy waits for the frame to pass, so b still gets its frame and late. There is no second
    // "a.disable", because a was disabled already.
    Destroy(a);
    Frames();
    EXPECT_EQ(Told(), "a.disable b.frame b.late b.disable a.destroy b.destroy ");
}

TEST_F(SceneTest, HooksMayHideAndDestroyWhatTheyBelongTo) {
    // Hooks come in pairs: what was never enabled hears no disable, and b, hidden before it woke,
    // hears nothing at all, not even destroy. In the last case b loses its frame, since it went
    // along with a.
    const std::tuple<const char*, void (*)(SceneObject&), const char*> cases[] = {
        {"a.wake", [](SceneObject& a) { a.FindChild("b")->SetActive(false); },
         "a.wake a.enable a.start a.frame a.late a.disable a.destroy "},
        {"a.wake", [](SceneObject& a) { DestroyNow(&a); }, "a.wake a.destroy "},
        {"a.enable", [](SceneObject& a) { a.SetActive(false); }, "a.wake a.enable a.disable a.destroy "},
        {"a.frame", [](SceneObject& a) { DestroyNow(&a); },
         "a.wake a.enable b.wake b.enable a.start b.start a.frame a.disable b.disable a.destroy b.destroy "},
    };
    for (auto [hook, act, expected] : cases) {
        When(hook, act);
        Ref<SceneObject> a = BuildPair();
        Frames();
        // In the cases that destroy a themselves it is gone already, so this must do nothing and
        // add no line.
        DestroyNow(a);
        EXPECT_EQ(Told(), expected);
    }
}

TEST_F(SceneTest, AChildOnItsWayOutMayTakeItsParentAlong) {
    Ref<SceneObject> a = BuildPair();
    // Destroys the parent while its child is still being destroyed. The child must not get its
    // hooks a second time.
    When("b.destroy", [&](SceneObject&) { DestroyNow(a); });
    Told();
    DestroyNow(a->FindChild("b"));
    Frames();
    EXPECT_EQ(Told(), "b.disable b.destroy a.disable a.destroy ");
}

TEST_F(SceneTest, AFailingHookIsLoggedAndTheFrameGoesOn) {
    BuildPair();
    When("a.frame", [](SceneObject&) { throw std::runtime_error("oops"); });
    Frames();
    // The hook that failed costs neither b its frame nor a its own late.
    EXPECT_THAT(Told(), testing::EndsWith("a.frame b.frame a.late b.late "));
    EXPECT_TRUE(TookOneError("oops"));
}

TEST_F(SceneTest, ASteadyFrameAllocatesNothing) {
    Build(R"({"parts": ["sample::Spinner"], "children": [{"parts": ["BoxCollider"]}]})");
    // The first second lets the start, the routine and growing buffers do their allocating. The
    // measured one still has the child's collider going on and off.
    RunFor(1);
    EXPECT_EQ(AllocationsIn([] { RunFor(1); }), 0u);
}

TEST_F(SceneTest, PlacementFollowsTheParentOrStaysInTheWorld) {
    SceneObject& parent = Build(R"({"position": [10, 0, 0], "rotation": [0, 90, 0], "scale": [-2, 2, 2]})");
    SceneObject& child = SceneObject::Create("child", &parent);
    child.SetLocalPosition({1, 0, 1});
    // The scale makes (1, 0, 1) into (-2, 0, 2), the quarter turn about y makes that (2, 0, 2),
    // and the parent's 10 is added to x.
    EXPECT_THAT(child.Position(), IsNear(Vector3(12, 0, 2)));
    parent.SetLocalPosition({});
    EXPECT_THAT(child.Position(), IsNear(Vector3(2, 0, 2)));
    EXPECT_THAT(child.ToLocal(child.ToWorld({1, 2, 3})), IsNear(Vector3(1, 2, 3)));

    // By default the place in the world is kept, so the local values take over the parent's turn
    // and mirrored scale. With Keep::Local the local (2, 0, 2) stays instead and goes through the
    // parent again: scaled to (-4, 0, 4), turned to (4, 0, 4).
    child.SetParent(nullptr);
    EXPECT_THAT(child.LocalPosition(), IsNear(Vector3(2, 0, 2)));
    EXPECT_THAT(child.LocalScale(), IsNear(Vector3(-2, 2, 2)));
    EXPECT_THAT(child.Forward(), IsNear(AxisRight));
    child.SetParent(&parent, Keep::Local);
    EXPECT_THAT(child.Position(), IsNear(Vector3(4, 0, 4)));
    // An object can't go under its own child, which would close a circle.
    EXPECT_THROW(parent.SetParent(&child), std::logic_error);
}

TEST_F(SceneTest, AnglesReadBackAsTheyWereSet) {
    // Angles come back between 0 and 360, so 350 isn't read as -10. At a pitch of 90 the other two
    // turn about the same axis; the result puts it all into the second and leaves the third at 0.
    for (Vector3 angles : {Vector3(30, 45, 0), Vector3(350, 200, 10), Vector3(90, 30, 0), Vector3(0, 0, 270)})
        EXPECT_THAT(ToEuler(FromEuler(angles)), IsNear(angles));
    Vector3 forward = FromEuler({30, 45, 0}) * AxisForward;
    // A positive pitch looks down: y is -sin 30 = -0.5, and x and z are cos 30 * sin 45 = 0.6124.
    EXPECT_THAT(forward, IsNear(Vector3(0.6124f, -0.5f, 0.6124f)));
    EXPECT_THAT(ToEuler(LookRotation(forward)), IsNear(Vector3(30, 45, 0)));
}

TEST_F(SceneTest, RaysHitTheRunningBoxesOfTheirLayersNearestFirst) {
    Build(R"({"layer": "Clickable", "children": [
        {"name": "far", "position": [0, 0, 9], "scale": [-1, 1, 4], "boxCollider": {}},
        {"name": "turned", "position": [2, 0, 4], "rotation": [0, 90, 0], "boxCollider": {"size": [1, 1, 5]}},
        {"name": "beside", "position": [2, 0, 4], "boxCollider": {"size": [1, 1, 5]}},
        {"name": "behind", "position": [0, 0, -3], "boxCollider": {}},
        {"name": "too far", "position": [0, 0, 30], "boxCollider": {}},
        {"name": "off", "position": [0, 0, 2], "boxCollider": {"enabled": false}},
        {"name": "other", "position": [0, 0, 2], "layer": "Area", "boxCollider": {}}]})");
    std::vector<RayHit> hits;
    // The direction has length 2, yet distances are in world units. "far" is 4 deep around 9 and
    // so begins at 7, in spite of its negative scale. "turned" lies along x from -0.5 to 4.5 and
    // is met at z 3.5, while "beside", the same box unturned, begins at x 1.5 and is missed.
    BoxCollider::RayCast({{}, {0, 0, 2}}, 20, {Layer::Clickable}, hits);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].collider->GetObject().Name(), "turned");
    EXPECT_THAT(hits[0].point, IsNear(Vector3(0, 0, 3.5f)));
    EXPECT_NEAR(hits[1].distance, 7, 1e-4);
}

TEST_F(SceneTest, APooledObjectComesBackButItsOldHoldersAndTimersLoseIt) {
    Data("templates/sparks/S.json", R"({"parts": ["sample::Teller"]})");
    Pool& pool = Pool::Get("sparks");
    Spawned<> first = pool.Spawn("S", {1, 2, 3}, {}, &SceneObject::Create("holder"));
    SceneObject* object = first;
    // Leaves a timer of one second running for an object that goes back at once. The second plain
    // Despawn must be without effect, and told shows a single "S.despawned".
    pool.Despawn(first, 1);
    pool.Despawn(object);
    pool.Despawn(object);
    EXPECT_EQ(object->Parent(), &pool.GetObject());

    Spawned<> second = pool.Spawn("S");
    EXPECT_EQ(Told(), "S.wake S.enable S.spawned S.despawned S.disable S.enable S.spawned ");
    EXPECT_EQ(second.Get(), object);
    // Neither the first position nor the holder has stayed with the object.
    EXPECT_EQ(second->Position(), Vector3());
    EXPECT_FALSE(first);
    EXPECT_NE(pool.Spawn("S").Get(), object);

    pool.Despawn(second, 2);
    // By now the timer from the first use has run out, and it must not take the object from its
    // new holder. Only the timer of 2 seconds set here does that.
    RunFor(1.5);
    EXPECT_TRUE(second);
    RunFor(1);
    EXPECT_FALSE(second);

    EXPECT_FALSE(pool.Spawn("Unknown"));
    EXPECT_TRUE(TookOneError("Unknown"));
}
