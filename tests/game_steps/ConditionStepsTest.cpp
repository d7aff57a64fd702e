/*
 * Plays scripts of condition steps and checks which events or states let them pass, and when. Try
 * puts one step ahead of the given ones, so a StageIndex of 1 means that the first condition is
 * still waiting. Some conditions look at the world as soon as their turn comes, others need an
 * event, and a few look again in each frame. The tests therefore set up a state, start the script,
 * and then cause a change that must not count before one that must.
 */
#include "ScriptTest.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "entities/construction/EntityBuilder.h"
#include "quests/steps/Tutorials.h"
#include "services/bank/VirtualGood.h"
#include "town/vehicles/Vehicle.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehicleViewController.h"
#include "ui/bars/UIExpSlider.h"
#include "world/areas/AreaManager.h"

namespace {

class ConditionSteps : public ScriptTest {
protected:
    void SetUp() override {
        Data("settings/PlayerExperience.json", R"({ "levels": [ { "Level": 1 } ] })");
        ItemKind("plum");
        ItemKind("tart");
        // Both upgrades and the tart recipe are needed by the test of queues and upgrades, which
        // raises an oven to level 2 and lets it work.
        EntityKind("oven", R"({ "prefab": {}, "components": {
            "UPG": { "UpgradeCount": 2, "Upgrades": [ { "Upgrade": { "is": "UpgradeMultiplyRecipeTime" } },
                                                      { "Upgrade": { "is": "UpgradeMultiplyRecipeTime" } } ] },
            "JOB": { "queueSlotsBasic": 2, "RecipeList": [ { "Item": "tart", "Time": 60 } ] } } })");
        ScriptTest::SetUp();
    }

    // Tells whether the condition holds without any further event. If it doesn't, the script is
    // left waiting, so a test can go on to cause the event and ask IsThrough again.
    bool Passes(const std::string& condition, const TargetList& targets = {}, const UITargetList& objects = {}) {
        Try({condition}, targets, objects);
        return IsThrough();
    }
    static void Gain(std::string_view item, double count) {
        // RemoveItem is given a positive amount, so a negative count is turned round.
        if (count < 0) Items().RemoveItem(ItemId(item), -count);
        else Items().AddItem(ItemId(item), count, nullptr, ProcessMethod::NoCheck);
    }
};

TEST_F(ConditionSteps, EachEventLeadsOverOneConditionAlsoOfTwoAlike) {
    Build(R"({ "areaManager": { "allAreas": ["#a3", "#a4"], "areas": ["#a3", "#a4"] }, "children": [
        { "name": "a3", "area": { "index": 3, "Size": [2, 1, 2] } },
        { "name": "a4", "position": [9, 0, 9], "area": { "index": 4, "Size": [2, 1, 2] } }] })");
    auto& vehicle = Build<Vehicle>(R"({ "vehicle": {}, "vehicleViewController": {} })");
    auto& steered = *vehicle.GetComponent<VehicleViewController>();
    // The vehicle has no path here, and building it reports that as an error, which is taken
    // before the test goes on.
    EXPECT_TRUE(TookOneError("Path is null"));
    auto& other = Build<VehicleViewController>(R"({ "vehicleViewController": {} })");
    Owned<VirtualGood> good = Make<VirtualGood>();
    auto buy = [&](std::string_view tag) {
        good->Tag = tag;
        VirtualGood::OnGlobalPurchased(*good);
    };
    // The condition is played twice and needs one destroyed target each time: b is taken from the
    // end first, then a.
    std::vector<Ref<EntityBase>> doomed{a, b};

    struct Case {
        std::string condition;
        std::function<void()> other, expected;
    };
    // Each case names a condition, an event close to it that must not count, and the one that
    // must. Examples are a gain of 0 plums, an area raised with false, a tag that differs in its
    // capital letter, and a vehicle that isn't a target. The expected event is caused twice, so it
    // has to be repeatable.
    const Case cases[] = {
        {Condition("AnyCollected"), [] { Gain("plum", 0), Gain("experience", 1); }, [] { Gain("plum", 1); }},
        {R"("tutorialConditionsOnItemCollected": { "ItemData": "plum", "Count": 2, "instantComplete": false })",
         [] { Gain("plum", -1), Gain("tart", 9); }, [] { Gain("plum", 2); }},
        {Condition("AreaUnlocked", R"("AreaIndex": 3)"),
         [] {
             Area::OnGlobalUnlocked(*AreaManager::GetArea(3), false);
             Area::OnGlobalUnlocked(*AreaManager::GetArea(4), true);
         },
         [] { Area::OnGlobalUnlocked(*AreaManager::GetArea(3), true); }},
        {Condition("BundleByed", R"("bundle": "sack")"), [&] { buy("Sack"); }, [&] { buy("sack"); }},
        {Condition("EntityGot", R"("Entity": "spirit", "Count": 9)"),
         [] {
             Create("kiosk", {9, 0, -9});
         },
         [] { Create("spirit"); }},
        {Condition("VehicleAvailiable"), [] {}, [&] { vehicle.OnReturnEvent(); }},
        {Condition("VehicleStop"), [&] { VehicleController::OnFinished(other, nullptr); },
         [&] { VehicleController::OnFinished(steered, nullptr); }},
        {Condition("EntityDestroyed"), [] { Create("spirit").Destroy(); },
         [&] { doomed.back()->Destroy(), doomed.pop_back(); }}};
    // The vehicle is available before its case starts, which must not be enough: the condition
    // waits for the return.
    vehicle.SetAvailable(true);
    for (const Case& each : cases) {
        // The same condition stands twice in a row, and both could hear the same event. Going from
        // index 1 to 2 and not straight to 3 shows that one event is used up by one step.
        Try({each.condition, each.condition}, {a, b}, {nullptr, &vehicle.GetObject()});
        SCOPED_TRACE(each.condition);
        each.other();
        EXPECT_EQ(script->StageIndex(), 1);
        each.expected();
        EXPECT_EQ(script->StageIndex(), 2);
        each.expected();
        EXPECT_EQ(script->StageIndex(), 3);
    }
}

TEST_F(ConditionSteps, AnEventThatBeganBeforeAStepsTurnDoesNotCompleteIt) {
    // The first condition hears of the gain first, and has the second one begin anew inside the same raise.
    static Ref<Tutorial> looped;
    const std::string any = Condition("AnyCollected");
    // While looped is set, a gain makes the condition begin again in the middle of the raise. The
    // event is then older than the step's new turn and must not complete it.
    PlayerItems::ItemUpdatedEventEndGlobal.Add<[] {
        if (looped) looped->StateChange(looped->Stages[1]);
    }>();
    Try({any, Pause});
    looped = script;
    Gain("plum", 1);
    EXPECT_EQ(script->StageIndex(), 1);
    // With the restart switched off the next gain completes the step, so it was still listening
    // all along.
    looped = nullptr;
    Gain("plum", 1);
    EXPECT_EQ(script->StageIndex(), 2);
}

TEST_F(ConditionSteps, AFriendsBuildingsAndAreasAreNotThePlayers) {
    Build(R"({ "areaManager": { "allAreas": ["#a3"], "areas": ["#a3"] }, "children": [
        { "name": "a3", "area": { "index": 3, "Size": [2, 1, 2] } }] })");
    // The parallel step has both conditions waiting at the same time, each in a branch of its own.
    auto& quest = Build<TutorialBase>(R"({ "tutorialBase": {}, "children": [{ "tutorialParallel": {}, "children": [
        { "tutorialPrefab": {}, "children": [{ "tutorialConditionEntityGot": { "Entity": "spirit" } }] },
        { "tutorialPrefab": {}, "children": [{ "tutorialConditionAreaUnlocked": { "AreaIndex": 3 } }] }] }] })");
    quest.Begin();
    VisitFriend();
    Create("spirit");
    Area::OnGlobalUnlocked(*AreaManager::GetArea(3), true);
    const auto waiting = quest.GetObject().GetComponentsBelow<TutorialCondition>();
    // Without this check the loop below would pass on an empty list, for example if both
    // conditions had completed.
    ASSERT_EQ(waiting.size(), 2u);
    for (const TutorialCondition* condition : waiting) EXPECT_TRUE(condition->IsPlaying()) << condition->GetName();
}

TEST_F(ConditionSteps, ADestroyedTargetIsKnownAlsoWhereTheTargetsAreKeptUpToDate) {
    // AutoUpdate takes b out of the targets when it is destroyed, and the condition hears of the
    // same event. It must still know b as its target, whichever of the two acts first.
    Run({R"("tutorialActionSetTarget": { "kinds": ["hut"], "AutoUpdate": true })", Pause, Condition("EntityDestroyed"),
         Pause});
    GoOn();
    b->Destroy();
    EXPECT_TRUE(IsThrough());
    EXPECT_EQ(Chosen(), "A");
}

TEST_F(ConditionSteps, ItemsAndLevelsMayHaveBeenReachedAlready) {
    auto items = [](int count) {
        return Format(R"("tutorialConditionsOnItemCollected": { "ItemData": "plum", "Count": {0} })", count);
    };
    Gain("plum", 4);
    EXPECT_TRUE(Passes(items(4)));
    // Four plums are too few for 5. Losing one and gaining two makes 4 - 1 + 2 = 5, and the next
    // step, which asks for 3, is passed at once.
    Try({items(5), items(3)});
    Gain("plum", -1);
    EXPECT_EQ(script->StageIndex(), 1);
    Gain("plum", 2);
    EXPECT_TRUE(IsThrough());
    EXPECT_EQ(StepAt(1).GetName(), "Item Collected: plum x 5");

    auto level = [](int level, const char* waits) {
        return Condition("OnLevel", Format(R"("Level": {0}, "WaitForAnimation": {1})", level, waits));
    };
    // Level 1 has already been reached, so there is no animation to wait for, even when the step
    // asks for it.
    EXPECT_TRUE(Passes(level(1, "true")));
    Try({level(2, "false"), level(3, "true")});
    Gain("experience", 100);
    EXPECT_EQ(script->StageIndex(), 2);
    // The end of an animation alone doesn't complete the step while the level is still 2. Once
    // level 3 is there, the step needs another end before it passes.
    UIExpSlider::OnAnimationEnd();
    Gain("experience", 200);
    EXPECT_EQ(script->StageIndex(), 2);
    UIExpSlider::OnAnimationEnd();
    EXPECT_TRUE(IsThrough());
}

TEST_F(ConditionSteps, AShareOfALevelIsOnlyLookedAtWhenExperienceComes) {
    auto share = [](int level, int percent) {
        return Condition("GotExpPercent", Format(R"("level": {0}, "percent": {1})", level, percent));
    };
    // Level 1 takes 100, which leaves 120 of the 200 for level 2, or 60 percent. A share of an
    // earlier level counts as reached.
    Gain("experience", 100 + 120);
    ASSERT_EQ(Me().Level(), 2);
    EXPECT_TRUE(Passes(share(1, 100)));
    EXPECT_FALSE(Passes(share(2, 50))) << "60 percent are there";
    // A plum is no experience, so the share isn't looked at again although it is long reached; a
    // single point of experience is enough to have it checked.
    Gain("plum", 1);
    EXPECT_FALSE(IsThrough());
    Gain("experience", 1);
    EXPECT_TRUE(IsThrough());

    Try({share(3, 10)});
    // These 79 fill up the 121 held to 200 and lead to level 3 with nothing over. Of the 300
    // needed there, 29 are just below 10 percent and 30 are exactly 10.
    Gain("experience", 79);
    ASSERT_EQ(Me().Level(), 3);
    EXPECT_FALSE(IsThrough());
    Gain("experience", 29);
    EXPECT_FALSE(IsThrough());
    Gain("experience", 1);
    EXPECT_TRUE(IsThrough());
}

TEST_F(ConditionSteps, AnotherTutorialIsNamedByItsKeyAndMustHaveStopped) {
    auto count = [](std::string_view type, int value = 0, std::string_view key = "other") {
        return Condition("PlayCount", Format(R"("SavegameKey": "{0}", "Type": "{1}", "Count": {2})", key, type, value));
    };
    Tutorial& other = Write({Pause}, "other");
    Tutorials::PlayeCountSet(other, 2);
    using Case = std::tuple<const char*, int, bool>;
    // With two plays on record, MoreThan and LessThan leave out the number itself: 2 is neither
    // more nor less than 2.
    for (const auto& [type, value, holds] : {Case{"NotPlayed", 0, false},
                                             {"Played", 0, true},
                                             {"ExactValue", 2, true},
                                             {"ExactValue", 1, false},
                                             {"MoreThan", 1, true},
                                             {"MoreThan", 2, false},
                                             {"LessThan", 3, true},
                                             {"LessThan", 2, false}})
        EXPECT_EQ(Passes(count(type, value)), holds) << type << value;

    other.Begin();
    // The other tutorial has been played before but is running now, so even Played has to wait for
    // its stop. That stop makes the count 3, and the second run brings it to the 4 of the next
    // step.
    Try({count("Played"), count("ExactValue", 4)});
    EXPECT_EQ(script->StageIndex(), 1);
    other.Stop();
    EXPECT_EQ(script->StageIndex(), 2);
    other.Begin();
    other.Stop();
    EXPECT_TRUE(IsThrough());

    // An unknown key counts as not played, but it is also reported as an error.
    EXPECT_TRUE(Passes(count("NotPlayed", 0, "nobody")));
    EXPECT_TRUE(TookOneError("no tutorial \"nobody\""));
}

TEST_F(ConditionSteps, StatesAndViewsOfOneOrAllTargets) {
    const std::string one = R"("TargetState": "BROKEN")", all = one + R"(, "AnyIsFine": false)";
    // Without targets, one of them can't be in the state, while the demand on all of them holds
    // because nothing contradicts it.
    EXPECT_FALSE(Passes(Condition("EntityState", one)));
    EXPECT_TRUE(Passes(Condition("EntityState", all)));
    Try({Condition("EntityState", one), Condition("EntityState", all)}, {a, b});
    // Going to IDLE is a change of state but not the wanted one. When b breaks, the first step
    // passes and the second one waits for a.
    b->StateChange(EntityState::IDLE);
    EXPECT_EQ(script->StageIndex(), 1);
    b->StateChange(EntityState::BROKEN);
    EXPECT_EQ(script->StageIndex(), 2);
    a->StateChange(EntityState::BROKEN);
    EXPECT_TRUE(IsThrough());

    const std::string hidden = R"("RequiredVisible": false)";
    EXPECT_FALSE(Passes(Condition("IsVisible")));
    EXPECT_TRUE(Passes(Condition("IsVisible"), {a}));
    Try({Condition("IsVisible", hidden), Condition("IsVisible", hidden + R"(, "AnyIsFine": false)"), Pause,
         Condition("IsVisible")},
        {a, b});
    a->ViewObjectDestroy();
    EXPECT_EQ(script->StageIndex(), 2);
    b->ViewObjectDestroy();
    // The pause holds the script until both views are gone. The last step thus starts with nothing
    // visible and has to react when a gets its view back.
    EXPECT_EQ(script->StageIndex(), 3);
    GoOn();
    EXPECT_EQ(script->StageIndex(), 4);
    a->ViewObjectCreate();
    EXPECT_TRUE(IsThrough());
}

TEST_F(ConditionSteps, QueuesAreLookedAtWheneverTheyMoveAndUpgradesWhenTaken) {
    EntityBase &first = Create("oven"), &second = Create("oven");
    auto check = [](std::string_view job, std::string_view drop, std::string_view one) {
        return Condition("JobCheck",
                         Format(R"("GotJob": "{0}", "GotDrop": "{1}", "OneIsEnough": {2})", job, drop, one));
    };
    // Since a has no queue, it can't satisfy a check that needs one target. Where all are asked it
    // is left out, so it holds back neither this check nor the ovens below.
    EXPECT_FALSE(Passes(Condition("JobCheck"), {a}));
    EXPECT_TRUE(Passes(check("Yes", "Any", "false"), {a}));
    const TargetList ovens{&first, a, &second};
    // The steps follow the ovens' work: one has a job, both have one, one has nothing left but its
    // drop, and then both. The two jobs added lead over the first two steps, and each finished job
    // leads over one more.
    Try({Condition("JobCheck"), check("Yes", "Any", "false"), check("No", "Yes", "true"), check("No", "Yes", "false")},
        ovens);
    for (EntityBase* oven : {&first, &second}) Jobs(*oven).AddJob(Stack("tart", 1).Data());
    EXPECT_EQ(script->StageIndex(), 3);
    Jobs(first).DoCurrentJob();
    EXPECT_EQ(script->StageIndex(), 4);
    Jobs(second).DoCurrentJob();
    EXPECT_TRUE(IsThrough());

    // One oven at level 2 is enough, since the first is never upgraded. Taking the first upgrade
    // brings the second oven to level 1, which doesn't pass yet.
    Try({Condition("UpgradeLevel", R"("level": 2)")}, ovens);
    auto& upgrades = *second.GetData<ComponentUpgradesData>();
    upgrades.TakeUpgrade(upgrades.GetUpgrade(0), true);
    EXPECT_FALSE(IsThrough());
    upgrades.TakeUpgrade(upgrades.GetUpgrade(1), true);
    EXPECT_TRUE(IsThrough());
    EXPECT_TRUE(Passes(Condition("UpgradeLevel"), ovens));
}

TEST_F(ConditionSteps, TargetsAreCountedOnceAndWatchedUntilTheyAreThere) {
    SceneObject& knob = WidgetAt("knob");
    // With its defaults the step asks for exactly no targets. It counts once when its turn comes,
    // so emptying the list later doesn't complete it.
    EXPECT_TRUE(Passes(Condition("TargetNumber")));
    EXPECT_FALSE(Passes(Condition("TargetNumber"), {a}));
    script->Targets().clear();
    RunFor(0.1);
    EXPECT_FALSE(IsThrough());
    EXPECT_TRUE(
        Passes(Condition("TargetNumber", R"("CountUITargets": true, "CheckType": "More", "Value": 1)"), {a}, {&knob}));

    const std::string all = Condition("TargetActive", R"("AnyIsFine": false)");
    EXPECT_TRUE(Passes(Condition("TargetActive")) && Passes(all));
    knob.SetActive(false);
    EXPECT_TRUE(Passes(Condition("TargetActive"), {a}, {&knob}));
    EXPECT_FALSE(Passes(all, {a}, {&knob}));
    // Two frames go by first, so that what the start of the step allocates isn't measured. The
    // waiting step looks at its targets in every frame and must not allocate while doing so.
    Frames(2);
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0u);
    EXPECT_FALSE(IsThrough());
    knob.SetActive(true);
    Frames();
    EXPECT_TRUE(IsThrough());
}

TEST_F(ConditionSteps, ASiteCountsOnlyWhenAskedForAndItsBuildingAlways) {
    const std::string got = Condition("EntityGot", R"("Entity": "hut", "Count": 3)"),
                      withSites = Condition("EntityGot", R"("Entity": "hut", "Count": 3, "IncludeNotComplete": true)");
    // The two huts of the fixture and this unfinished one make 3, but only for the condition that
    // includes sites. The other keeps waiting until Build turns the site into a third hut.
    EntityBuilder* site = EntityBuilder::CreateStatic(Kind("hut"), {10, 0, 10}, false);
    ASSERT_TRUE(site);
    EXPECT_TRUE(Passes(withSites));
    EXPECT_FALSE(Passes(got));
    site->Build();
    EXPECT_TRUE(IsThrough());
}

}
