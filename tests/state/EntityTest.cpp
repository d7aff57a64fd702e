/*
 * Runs sample entities, defined by JSON kinds, through creation, first frame, view changes,
 * components and destruction. The samples write a line to the shared story at each hook, and
 * onLine is called with that line, so a test can check the order or step in by destroying the
 * entity or throwing. Create makes the entity at once, while its view comes in a later frame,
 * which is why most tests run frames between checks. Each check of the story takes the lines
 * written so far, so it covers what happened since the one before.
 */
#include "support/EntityTest.h"

#include "EntitySamples.h"
#include "state/entities/ComponentAnimatorData.h"

using namespace samples;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Entity : public EntityTest {
protected:
    Entity() {
        // The root and its child each carry a Chimney, so the story shows in which order parent
        // and child are called.
        EntityKind("bakery", R"({
            "behaviour": { "is": "samples::EntityBakery", "sign": "Bread" },
            "prefab": { "parts": ["samples::Chimney"], "children": [{ "name": "roof", "parts": ["samples::Chimney"] }] },
            "components": { "OVEN": { "heat": 200, "recipes": [
                { "is": "samples::SecretRecipe", "product": { "item": "coins", "count": 3 } } ] } } })");
        // An oven with another heat and no behaviour of its own, so its settings can be lent to a
        // bakery's oven.
        EntityKind("stone", R"({ "prefab": {}, "components": { "OVEN": { "heat": 5 } } })");
    }
    // Handlers capture locals of the test body by reference, so none may stay behind once the body
    // has ended.
    ~Entity() override { onLine = nullptr; }

    static std::vector<std::string> TakeStory() { return std::exchange(story, {}); }
    // Dereferences without a check, so the entity's kind must have the OVEN component.
    static ComponentOvenData& Oven(EntityBase& entity) { return *entity.GetData<ComponentOvenData>(); }
};

TEST_F(Entity, EachHasItsOwnDeepCopyAndSharesTheSettings) {
    Data("components/samples::ComponentOven.json", R"({ "fuel": "wood" })");
    StartPlayer();
    auto &first = Create<EntityBakery>("bakery"), &second = Create<EntityBakery>("bakery");
    // 99 goes into a nested object behind a pointer; a shallow copy would show it in the second
    // bakery or in the kind.
    Oven(first).recipes[0]->product.SetCount(99);

    EXPECT_EQ(second.sign, "Bread");
    EXPECT_EQ(Oven(second).recipes[0]->product.Count(), 3);
    EXPECT_EQ(Kind("bakery").GetData<ComponentOvenData>()->recipes[0]->product.Count(), 3);
    EXPECT_TRUE(dynamic_cast<SecretRecipe*>(Oven(second).recipes[0].Get()));
    // This compares the pointers themselves: settings are one shared object, unlike the data
    // above.
    EXPECT_EQ(first.GetSettings<ComponentOvenSettings>(), Kind("bakery").GetSettings<ComponentOvenSettings>());
    EXPECT_EQ(Oven(first).Settings().heat, 200);
    EXPECT_EQ(Oven(first).Owner().fuel, "wood");
    EXPECT_EQ(first.Size(), Vector3(2, 1, 3));
    EXPECT_THAT(EntityDatabase::Instance().GetByBehaviour<EntityBakery>(), ElementsAre(&Kind("bakery")));

    // Creation has written lines of its own, which must not count towards the check of
    // SetSettings.
    TakeStory();
    Oven(first).SetSettings(*Kind("stone").GetSettings<ComponentOvenSettings>());
    EXPECT_THAT(TakeStory(), ElementsAre("oven.Settings"));
    EXPECT_EQ(Oven(first).Settings().heat, 5);
    EXPECT_EQ(Oven(second).Settings().heat, 200);
}

TEST_F(Entity, MistakesInAKindAreToldAndTheRestLoads) {
    // Each unknown name costs one error, in the order of the text, while the heat beside it is
    // still read.
    EntityKind("odd", R"({ "components": { "NOPE": {}, "OVEN": { "colour": 1, "heat": 7 } } })");
    StartPlayer();
    EXPECT_EQ(Kind("odd").GetSettings<ComponentOvenSettings>()->heat, 7);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no component kind \"NOPE\""),
                                          testing::HasSubstr("no member \"colour\"")));
}

TEST_F(Entity, LivesItsLifeInOrder) {
    StartPlayer();
    Ref<EntityBase> bakery = EntityBase::Create(&Kind("bakery"), {3, 0, 4});
    EXPECT_THAT(TakeStory(), ElementsAre("oven.Init", "Init"));
    EXPECT_FALSE(bakery->ViewObject());

    Frames();
    // After Start the view wakes from the child up, but its Init runs from the parent down. The
    // component hears of the view and of the state before the entity does.
    EXPECT_THAT(TakeStory(), ElementsAre("Start", "roof.Early", "bakery.Early", "oven.ViewEnable", "bakery.Init",
                                         "roof.Init", "ViewEnable", "oven.IDLE", "NONE>IDLE"));
    Ref<SceneObject> view = bakery->ViewGameObject();
    EXPECT_EQ(view->Position(), Vector3(3, 0, 4));
    EXPECT_FALSE(bakery->IsInitializing());

    // The second call goes through a raw pointer, since the Ref is empty after destruction. The
    // story must hold a single set of lines for both calls.
    EntityBase* destroyed = bakery;
    destroyed->Destroy();
    destroyed->Destroy();
    EXPECT_THAT(TakeStory(), ElementsAre("Destroy", "oven.ViewDisable", "ViewDisable", "oven.Destroy"));
    EXPECT_FALSE(bakery);
    EXPECT_FALSE(view);
}

TEST_F(Entity, MayBeDestroyedInTheMiddleOfAnyOfItsHooks) {
    StartPlayer();
    // Each pass ends the entity from inside one hook. For "Destroy" that is a second call nested
    // in the first.
    for (std::string moment : {"oven.Init", "Init", "Start", "roof.Early", "oven.ViewEnable", "bakery.Init",
                               "ViewEnable", "oven.IDLE", "NONE>IDLE", "oven.Second", "oven.ViewDisable", "Destroy"}) {
        SCOPED_TRACE(moment);
        onLine = [&](const std::string& line, EntityBase& entity) {
            if (line == moment) entity.Destroy();
        };
        Ref<EntityBase> bakery = EntityBase::Create(&Kind("bakery"), {});
        // Just over a second, so that the view has come and "oven.Second" has been reached.
        RunFor(1.1);
        // Reaches the view hooks for entities still alive; the next line asks again because such a
        // hook may have ended the entity.
        if (bakery) bakery->ViewObjectDestroy();
        if (bakery) bakery->Destroy();
        RunFor(1.1);

        auto told = TakeStory();
        EXPECT_EQ(std::ranges::count(told, "Destroy"), 1);
        EXPECT_EQ(std::ranges::count(told, "oven.Destroy"), 1);
        // When the end begins inside "oven.ViewDisable", the interrupted "ViewDisable" can still
        // follow the nested "oven.Destroy".
        EXPECT_THAT(told.back(), testing::AnyOf("oven.Destroy", "ViewDisable"));
        EXPECT_TRUE(Entities().GetEntities().empty());
        EXPECT_THAT(Entities().GetObject().Children(), IsEmpty());
    }
}

TEST_F(Entity, FailuresStayWithTheOneThatFailed) {
    StartPlayer();
    // The handler reads this by reference, so assigning another line later moves the failure
    // there.
    std::string failing = "Init";
    onLine = [&](const std::string& line, EntityBase&) {
        if (line == failing) throw std::runtime_error("burnt");
    };
    EXPECT_FALSE(EntityBase::Create(&Kind("bakery"), {}));
    EXPECT_TRUE(TookOneError("burnt"));
    EXPECT_TRUE(Entities().GetEntities().empty());

    // Whole lines are compared, so "oven.ViewEnable" does not throw here.
    failing = "ViewEnable";
    Ref<EntityBase> bakery = EntityBase::Create(&Kind("bakery"), {}), stone = EntityBase::Create(&Kind("stone"), {});
    Frames();
    EXPECT_TRUE(TookOneError("burnt"));
    EXPECT_FALSE(bakery->IsInitializing());
    EXPECT_TRUE(stone->ViewObject());

    failing = "oven.ViewDisable";
    bakery->Destroy();
    EXPECT_TRUE(TookOneError("burnt"));
    // The one child left is the stone's view; the bakery's went although its component threw.
    EXPECT_EQ(Entities().GetObject().Children().size(), 1u);
}

// A free function, because handlers are given to the event as template arguments. Its false
// forbids the view.
bool Refuse(EntityBase&) { return false; }

TEST_F(Entity, KeepsItsPlaceWhileItsViewComesAndGoes) {
    StartPlayer();
    // With the list standing at x = 10, world x = 11 becomes 11 - 10 = 1 in the entity's own
    // position.
    Entities().GetObject().SetPosition({10, 0, 0});
    EntityBase& bakery = Create("bakery", {11, 0, 2});
    EXPECT_EQ(bakery.ViewObjectPosition(), Vector3(1, 0, 2));

    // Moves the object behind the entity's back; the entity must still know this place after the
    // view is gone.
    bakery.ViewGameObject()->SetPosition({15, 0, 5});
    bakery.OnThisVisibilityConfirm.Add<&Refuse>();
    bakery.ViewObjectDestroy();
    EXPECT_FALSE(bakery.ViewObjectCreate());
    EXPECT_EQ(bakery.ViewObjectWorldPosition(), Vector3(15, 0, 5));

    bakery.OnThisVisibilityConfirm.Clear();
    bakery.SetViewObjectWorldPosition({12, 0, 1});
    EXPECT_EQ(bakery.ViewObjectCreate()->GetObject().Position(), Vector3(12, 0, 1));

    TakeStory();
    // The view is destroyed from outside, and the entity is told just as if it had removed the
    // view itself.
    DestroyNow(bakery.ViewGameObject());
    EXPECT_THAT(TakeStory(), ElementsAre("oven.ViewDisable", "ViewDisable"));

    Ref<EntityView> left = bakery.ViewObjectCreate();
    // With these arguments the view outlives its entity and no longer points to it.
    bakery.Destroy(false, false);
    Frames();
    ASSERT_TRUE(left);
    EXPECT_FALSE(left->Entity());
}

TEST_F(Entity, AChildsViewStandsInItsParentsAndGoesWithIt) {
    StartPlayer();
    EntityBase &yard = Create("stone", {5, 0, 5}), &child = Create("bakery", {6, 0, 5});
    child.SetParent(&yard);
    EXPECT_THAT(yard.ViewObject()->ViewInterfaces(), IsEmpty());
    // The child keeps its offset of 6 - 5 = 1, so the yard's x = 7 puts it at 8.
    yard.SetViewObjectPosition({7, 0, 7});
    EXPECT_EQ(child.ViewObjectPosition(), Vector3(8, 0, 7));

    yard.ViewObjectDestroy();
    EXPECT_FALSE(child.ViewObject());
    // The child's view comes first here and must be taken in by the yard's later one without
    // moving in the world.
    child.ViewObjectCreate();
    yard.ViewObjectCreate();
    EXPECT_EQ(child.ViewGameObject()->Parent(), &yard.ViewObject()->ChildNode());
    EXPECT_EQ(child.ViewObjectWorldPosition(), Vector3(8, 0, 7));
}

// Never ends by itself, and counts in the loop's step, after each wait. The referenced number must
// outlive the routine.
Routine CountFrames(int& frames) {
    for (;; ++frames) co_await NextFrame();
}

TEST_F(Entity, ItsRoutinesEndWithIt) {
    StartPlayer();
    EntityBase& stone = Create("stone");
    int frames = 0;
    stone.StartRoutine(CountFrames(frames));
    Frames(2);
    stone.Destroy();
    Frames(2);
    EXPECT_EQ(frames, 2);
}

TEST_F(Entity, ComponentsGetWholeSecondsAndKeepTheFraction) {
    StartPlayer();
    auto& oven = Oven(Create("stone"));
    // Starts the measurement just after a whole second was handed out, so little time is left over
    // from before.
    RunUntil([&] { return !oven.seconds.empty(); });
    oven.seconds.clear();
    oven.frames = 0;
    // 3.5 seconds hand out 3 and keep 0.5; two frames of 0.25 then complete one more.
    Frames(1, 3.5);
    Frames(2, 0.25);
    EXPECT_THAT(oven.seconds, ElementsAre(3, 1));
    EXPECT_EQ(oven.frames, 3);
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
}

TEST_F(Entity, ComponentsMayComeAndGoDuringAStep) {
    StartPlayer();
    EntityBase &first = Create("stone"), &second = Create("stone"), &third = Create("stone");
    std::vector<EntityID> called;
    EntityBase* made = nullptr;
    // The first call destroys a later entity and makes a new one, both while the components are
    // being stepped.
    onLine = [&](const std::string& line, EntityBase& entity) {
        if (line != "oven.Second") return;
        called.push_back(entity.ID());
        if (made) return;
        second.Destroy();
        made = EntityBase::Create(&Kind("stone"), {});
    };
    Frames(2, 1);
    // In the first frame the destroyed one is skipped and the new one not yet called; the second
    // frame calls it last.
    EXPECT_THAT(called, ElementsAre(first.ID(), third.ID(), first.ID(), third.ID(), made->ID()));
}

TEST_F(Entity, TheAnimatorComponentSpeaksToAllAnimatorsOfTheView) {
    Data("animators/Sail.json", R"({
        "parameters": { "on": false },
        "states": { "Still": { "clip": { "length": 1 } }, "Turn": { "clip": { "length": 2, "loop": true } } } })");
    EntityKind("mill", R"({ "components": { "ANIM": {} }, "prefab": { "animator": { "controller": "Sail" },
        "children": [{ "animator": { "controller": "Sail" } }] } })");
    StartPlayer();
    EntityBase& mill = Create("mill");
    auto& animators = *mill.GetData<ComponentAnimatorData>();
    animators.SetBool("on", true);
    animators.SwitchToState("Turn");
    RunFor(2.5);
    for (Animator* animator : mill.ViewGameObject()->GetComponentsBelow<Animator>())
        EXPECT_TRUE(animator->GetBool("on") && animator->CurrentState().IsName("Turn"));
    EXPECT_EQ(animators.AnimationLength(), 2);
    // 2.5 seconds into a loop of 2 is 0.5 into its second round, leaving 1.5. The tolerance allows
    // for the length of a frame.
    EXPECT_NEAR(animators.TimeTillAnimationEnd(), 1.5, 0.05);

    // Without a view there are no animators to ask, and the answers fall back to false and 0.
    mill.ViewObjectDestroy();
    EXPECT_FALSE(animators.HasParameter("on"));
    EXPECT_EQ(animators.TimeTillAnimationEnd(), 0);
}

}
