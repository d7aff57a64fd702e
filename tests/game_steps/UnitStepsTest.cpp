/*
 * Lets scripts move townsfolk, change their units and orders, and wait for what becomes of those
 * orders. Run puts the steps between two pauses, hands over the targets at the first and lets the
 * script go; IsThrough then means that each step in between has been completed. Walks take time,
 * so Ends lets it pass, while changes of orders are checked at once. The targets often include a
 * hut, a null or a citizen without an order, which the steps have to pass over.
 */
#include "engine/object/Fields.h"
#include "game_steps/orders/TutorialConditionTasksActive.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"
#include "support/TownsfolkTest.h"
#include "town/units/UnitAppearance.h"

// Like a customer whom a script holds still, it stops its unit at the end of any leg.
class StandingCharacter : public EntityNPC {
    OBJECT(StandingCharacter, EntityNPC)
    void OnStop(Unit&) override { StopMoving(); }
};
FIELDS(StandingCharacter)

namespace {

class UnitSteps : public TownsfolkTest {
protected:
    UnitSteps() {
        Character("stander", R"("is": "StandingCharacter")");
        StartTown();
        hut = &Create("hut", {-20, 0, -20});
    }

    // The steps stand between two pauses; the first is over when this returns.
    void Run(const std::vector<std::string>& steps, const TargetList& targets, const UITargetList& objects = {}) {
        // Each step is wrapped in an object of its own, so a step may bring further members, such
        // as the children of Curve.
        std::string children = R"({ "tutorialActionPause": {} },)";
        for (const std::string& step : steps) children += "{ " + step + " },";
        script =
            &Build<Tutorial>(R"({ "tutorial": {}, "children": [)" + children + R"({ "tutorialActionPause": {} }] })");
        script->SavegameKey = Format("script{0}", ++scripts);
        script->Begin();
        // The first pause holds the script after Begin, so the lists are in place before Complete
        // lets the first real step look at them.
        script->Targets() = targets;
        script->UITargets() = objects;
        script->CurrentStage()->Complete();
    }
    bool IsThrough() const { return script->CurrentStage() == script->Stages.back(); }
    bool Ends() const {
        return RunUntil([&] { return IsThrough(); });
    }
    static std::string MoveTo(int x, int z, std::string_view more = "") {
        return Format(R"("tutorialActionMove": { "Target": [{0}, 0, {1}], {2} })", x, z, more);
    }

    // The path is a child of the step and is found by its name. The walk ends at its last point,
    // (5, 0, 2).
    static inline const std::string Curve = R"("tutorialActionMovePath": { "Path": "#curve" }, "children": [
        { "name": "curve", "parts": ["BezierPath"], "children": [{ "position": [1, 0, 0] }, { "position": [5, 0, 2] }] }])";

    Ref<Tutorial> script;
    Ref<EntityBase> hut;
    int scripts = 0;
};

}

TEST_F(UnitSteps, WalksFollowEachOtherAndACitizenThenGoesHisOwnWay) {
    EntityCitizen &ann = IdleAnn(), &second = Ann({0, 0, -2});
    EntityNPC& stander = Create<EntityNPC>("stander", {9, 0, 9});
    for (EntityNPC* walker : std::initializer_list<EntityNPC*>{&ann, &stander}) {
        // The first walk isn't waited for, so the second takes its place at once. Only the first
        // target with a unit is moved: the hut is passed over and the second citizen is left
        // alone.
        Run({MoveTo(0, 9, R"("WaitForComplete": false)"), MoveTo(4, 0), MoveTo(4, 4)}, {hut, walker, &second});
        ASSERT_TRUE(RunUntil([&] { return Distance(*walker, {4, 0, 0}) < 0.3; }));
        EXPECT_FALSE(IsThrough());
        ASSERT_TRUE(Ends());
        EXPECT_LT(Distance(*walker, {4, 0, 4}), 0.3);
        EXPECT_GT(Distance(second, {4, 0, 4}), 5);
        RunFor(1);
        // When the script has let go, ann walks on by herself, while the stander stops after each
        // leg and stays.
        EXPECT_EQ(walker->GetUnit()->IsMoving(), walker == &ann);
    }
}

TEST_F(UnitSteps, AStepWaitsForAllItMovedButForNoneThatRefused) {
    EntityCitizen &near = Ann(), &lame = Ann({2, 0, 2});
    // From 12 to 2 it has 10 to go, which takes 2.5 seconds at speed 4. After 2 seconds it alone
    // holds the step up, and near has to stand and wait.
    SceneObject& far = Build(R"({ "children": [{ "position": [12, 0, 0], "unit": { "Speed": 4 } }] })");
    near.StateChange(EntityState::IDLE);
    lame.GetUnit()->SetEnabled(false);
    Run({MoveTo(2, 0, R"("FirstTargetOnly": false)")}, {&lame, &near}, {nullptr, &far});
    RunFor(2);
    EXPECT_FALSE(IsThrough() || near.GetUnit()->IsMoving());
    EXPECT_LT(Distance(near, {2, 0, 0}), 0.3);
    EXPECT_TRUE(Ends());

    // The only target can't walk, so neither step has anything to wait for.
    Run({MoveTo(5, 5), Curve}, {&lame});
    EXPECT_TRUE(IsThrough());
    lame.GetUnit()->SetEnabled(true);
    Run({MoveTo(5, 5)}, {&lame});
    // The script goes in the middle of the walk, before it could release him in the usual way.
    DestroyNow(&script->GetObject());
    RunFor(4);
    EXPECT_TRUE(lame.GetUnit()->IsMoving()) << "Also a script that is gone lets him go";
}

TEST_F(UnitSteps, WanderingEndsOnlyWhenItIsStoppedAndACurveAtItsEnd) {
    EntityCitizen& ann = IdleAnn();
    Run({MoveTo(3, 3, R"("AreaSize": [2, 2])")}, {&ann});
    RunFor(15);
    EXPECT_FALSE(IsThrough());
    // An area of 2 by 2 has its corners about 1.4 from the middle; the other 0.3 is the usual
    // tolerance.
    EXPECT_LT(Distance(ann, {3, 0, 3}), 1.7);
    // The wandering has no end of its own, so a stop from outside completes the step, and does so
    // at once.
    ann.GetUnit()->Stop();
    EXPECT_TRUE(IsThrough());

    RunFor(0.5);
    Run({Curve}, {&ann});
    RunFor(0.5);
    EXPECT_TRUE(ann.ViewObject() && !IsThrough());
    ASSERT_TRUE(Ends());
    EXPECT_LT(Distance(ann, {5, 0, 2}), 0.3);
}

TEST_F(UnitSteps, SideSpeedRoutingAndOrdersAreSetAtOnce) {
    EntityCitizen& ann = Ann();
    SceneObject& extra = Build(R"({ "use": "characters/Person" })");
    SharedOrder before = ann.Quest();
    // No time passes before the check, so each step has to finish within the call. Units are found
    // on entity targets as well as on plain objects.
    Run({R"("tutorialActionReverseUnit": {})", R"("tutorialActionUnitSpeed": { "Speed": 7 })",
         R"("tutorialActionUnitNavigation": { "UseNavigator": false })", R"("tutorialActionNPCResetQuest": {})"},
        {hut, nullptr, &ann}, {nullptr, &extra});
    EXPECT_TRUE(IsThrough());
    for (TownUnit* unit : {ann.GetViewComponent<TownUnit>(), extra.GetComponent<TownUnit>()})
        EXPECT_TRUE(unit->Appearance()->Reverted() && unit->Speed == 7 && !unit->MoveAroundWithNavigator);
    EXPECT_NE(ann.Quest(), before);
    // The old order has left the book, and the new one is its only entry.
    EXPECT_THAT(Book().ActiveQuests(), testing::ElementsAre(ann.Quest()));
}

TEST_F(UnitSteps, ConditionsWaitForAnOrderThatIsReadyAndForOneThatIsFilled) {
    const std::string ready = R"("tutorialConditionQuestDone": {})",
                      filled = R"("tutorialConditionCitizenQuestDone": {})";
    EntityCitizen &ann = Ann(), &other = Ann({2, 0, 0});
    Run({ready}, {hut, &ann});
    // The order becomes ready with the second plum; the hut, which has no order, doesn't hold the
    // step up.
    Give("plum", 1);
    EXPECT_FALSE(IsThrough());
    Give("plum", 1);
    EXPECT_TRUE(IsThrough());

    // The plums are there by now, so only the arrival is missing. Leaving the state isn't enough;
    // OnArrived has to be called.
    other.StateChange(EntityState::MOVE_IN);
    Run({ready}, {&other});
    other.StateReset();
    EXPECT_FALSE(IsThrough());
    other.OnArrived(other);
    EXPECT_TRUE(IsThrough());

    other.StateChange(EntityState::MOVE_IN);
    // Other is still moving in and the hut has no order, so only ann is kept.
    Run({R"("tutorialConditionQuestDone": { "DropOthers": true })"}, {hut, &other, &ann});
    EXPECT_THAT(script->Targets(), testing::ElementsAre(&ann));
    other.StateReset();

    Run({ready, filled}, {&ann, &other});
    // A refused order isn't a filled one, but a single filled order among the targets is enough.
    ann.TryRejectQuest();
    EXPECT_FALSE(IsThrough());
    other.TryCompleteQuest();
    EXPECT_TRUE(IsThrough());

    // A step with nothing to work on reports an error and passes, so that the script doesn't hang.
    const std::tuple<std::string, TargetList, std::string> faults[] = {
        {ready, {}, "No targets selected"},
        {filled, {hut}, "No customers selected"},
        {R"("tutorialActionMovePath": {})", {&ann}, "Path not specified"}};
    for (const auto& [step, targets, error] : faults) {
        Run({step}, targets);
        EXPECT_TRUE(IsThrough());
        EXPECT_TRUE(TookOneError(error));
    }
}

TEST_F(UnitSteps, OrderConditionsCountOnlyTheKindThatTheyName) {
    EntityCitizen &ann = Ann(), &other = Ann({2, 0, 0}), &third = Ann({4, 0, 0});
    auto favour = std::make_shared<QuestInfo>();
    Book().AddQuest(favour);
    // The favour takes the place of ann's own order, so two "wishes" stay open, and each
    // comparison below sets 2 against its value: 2 < 3 holds, 2 < 2 doesn't.
    ann.GiveQuest(favour);

    using enum TutorialConditionTasksActive::Kind;
    const std::tuple<TutorialConditionTasksActive::Kind, int, bool> comparisons[] = {
        {Less, 3, true},   {Less, 2, false},     {More, 1, true},       {More, 2, false},     {Equal, 2, true},
        {Equal, 3, false}, {LessEqual, 2, true}, {LessEqual, 1, false}, {MoreEqual, 2, true}, {MoreEqual, 3, false}};
    for (const auto& [kind, value, holds] : comparisons) {
        Run({Format(R"("tutorialConditionTasksActive": { "TaskID": "wishes", "checkType": "{0}", "value": {1} })", kind,
                    value)},
            {});
        EXPECT_EQ(IsThrough(), holds) << ToText(kind) << " " << value;
    }

    Run({R"("tutorialConditionTaskComplete": { "TaskID": "wishes" })", R"("tutorialConditionTasksActive": {})"}, {});
    // Neither the filled favour nor the refused wish counts for the first condition; it takes the
    // wish that other has filled.
    ann.TryCompleteQuest();
    third.TryRejectQuest();
    EXPECT_TRUE(script->CurrentStage() == script->Stages[1]);
    other.TryCompleteQuest();
    EXPECT_TRUE(IsThrough()) << "None is open any more";
}

TEST_F(UnitSteps, ACharacterIsWaitedForOnlyWhileHisOrderIsAPremadeOne) {
    EntityCitizen &ann = Ann(), &other = Ann({2, 0, 0}), &idle = IdleAnn({4, 0, 0});
    const std::string none = Format(R"("tutorialConditionQuestNone": { "npcID": {0} })", int(other.ID()));
    // The idle citizen among the targets is enough to pass, although ann and other still have
    // their orders.
    Run({none}, {hut, &idle, &ann});
    EXPECT_TRUE(IsThrough());
    Run({none}, {hut, &ann});
    // Now the step waits for other, whom npcID names. Ann's refusal changes nothing, but an order
    // made here in place of the premade one lets the script go on.
    ann.TryRejectQuest();
    EXPECT_FALSE(IsThrough());
    other.GiveQuest(std::make_shared<QuestInfo>());
    EXPECT_TRUE(IsThrough());
}

TEST_F(UnitSteps, CitizensAskForNoMoreThanThePlayerHolds) {
    Give("plum", 3);
    Give("wheat", 5);
    EntityCitizen &told = Ann(), &idle = IdleAnn({2, 0, 0}), &busy = Ann({4, 0, 0}), &second = IdleAnn({6, 0, 0});
    // This order is given without being added to the book, so busy counts there as one who still
    // needs an order.
    busy.GiveQuest(std::make_shared<QuestInfo>());
    const SharedOrder premade = told.Quest();
    auto give = [&](std::string_view book, int count) {
        Run({Format(
                R"("tutorialActionGiveQuest": { "QuestType": "{0}", "RequiredQuests": {1}, "RandomQuestCategory": "goods" })",
                book, count)},
            {});
        EXPECT_TRUE(IsThrough());
    };
    give("PlayerItems", 9);
    // RequiredQuests is the number of orders that shall be open in all, not of new ones. The
    // premade order already makes one, so nothing is added.
    give("Tasks", 1);
    EXPECT_THAT(Book().ActiveQuests(), testing::ElementsAre(premade));

    // One order is missing now, and busy gets it ahead of the idle citizens.
    give("Tasks", 2);
    ASSERT_EQ(Book().ActiveQuests().size(), 2u);
    EXPECT_EQ(Book().ActiveQuests().back(), busy.Quest());
    // Nine can't be reached with four citizens. The three new orders ask for one plum each, which
    // is just what the player holds, and nothing is taken from him yet.
    give("Tasks", 9);
    EXPECT_EQ(Book().ActiveQuests().size(), 4u);
    for (EntityCitizen* citizen : {&idle, &busy, &second}) {
        ASSERT_EQ(citizen->Quest()->Tasks.size(), 1u);
        EXPECT_EQ(citizen->Quest()->Tasks[0].ToString(), "plum x1");
    }
    EXPECT_EQ(told.Quest(), premade);
    EXPECT_EQ(Count("plum"), 3);
}

TEST_F(UnitSteps, PremadeOrdersComeAgainAndTownsfolkGoAndReturn) {
    EntityCitizen& ann = Ann();
    const int order = ann.Quest()->ComplexID();
    ann.TryCompleteQuest();
    EXPECT_THAT(Book().CompletePremades(), testing::Contains(order));
    Run({R"("tutorialActionResetPremades": { "Data": "wishes" })"}, {});
    EXPECT_THAT(Book().CompletePremades(), testing::IsEmpty());

    // Ann has to go first, so that the count shows only those who come from the spawner.
    ann.Destroy();
    Build(R"({ "citizenSpawner": { "mobs": [{ "Entity": "ann" }] } })");
    auto countIs = [](int count) { return RunUntil([&] { return Entities().CountOf(&Kind("ann")) == count; }); };
    // The step passes at once, whereas the town may need time to follow, so the count is waited
    // for.
    for (int count : {0, 1, 0}) {
        Run({Format(R"("citizenSpawnerTutHandle": { "IsEnabled": {0} })", count > 0 ? "true" : "false")}, {});
        EXPECT_TRUE(IsThrough() && countIs(count));
    }
}
