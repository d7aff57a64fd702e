/*
 * Checks quests and scripts that ask for a ruin on the map to be repaired. Start() writes a quest
 * around the given objective, starts the map and listens for progress; the tests then begin or
 * finish repairs and look at the objective, some with a Restart() in between to see what is kept.
 * Two kinds of ruin occur: the clock tower is an EntityRepairable, whereas the gazebos are
 * repaired through ComponentRepairable, and each kind has its own quest logic.
 */
#include "camera/GameCamera.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/EntityRepairable.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "support/MapObjectTest.h"

namespace {

class RepairSteps : public MapObjectTest {
protected:
    // The town's ruins, and a line with one quest, which stays open after its objective.
    void Start(std::string_view objective) {
        HideData("tables/quests");
        Data("tables/quests/mend.json", Format(R"({ "id": 1, "Reward": { "coins": 10 }, "stages": [ { "children": [
            { {0} }, { "tutorialActionPause": {} } ] } ] })",
                                               objective));
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [{ "Key": "a", "quests": ["mend"], "UseQuestPending": false }] } })");
        StartOnMap(R"({ "use": "repair/Placements" })");
        QuestManager::OnQuestUpdateProgress.Add<&NoteProgress>();
    }
    // By which the quest's button learns that it is done.
    static void NoteProgress(QuestActions* stage, QuestLogic&) { isDoneTold = stage->IsComplete(); }
    // Keeps the answer of the latest progress event. It is static because the event takes its
    // handler as a template argument, without an object. The stage counts as complete by its
    // objective, although its pause still runs.
    static inline bool isDoneTold = false;

    static QuestData* Quest() { return QuestDatabase::Instance()["mend"]; }
    // Looked up at each call, so it can be used after Restart() too, but only while the quest is
    // active.
    static QuestLogic& Objective() { return *QuestManager::Current()->GetActive(Quest())->GetStage(0)->logic.at(0); }
    static EntityRepairable& Tower() { return Find<EntityRepairable>("clock_tower"); }
    // A repair is brought to its end in two steps: its time passes first, then the tower is
    // selected as by a tap.
    static void UnpackTower() {
        Pass(600);
        MapOf(Tower()).OnObjectSelect();
        RunFor(1);
    }
};

TEST_F(RepairSteps, TheObjectiveOfARuinIsReadyWithItsPriceAndCompleteWithItsRepair) {
    Start(R"("questLogicRepairEntity": { "Target": "clock_tower" })");
    EXPECT_EQ(Objective().ObjectiveText(), "Repair: Clock tower");
    for (const Item& part : Tower().GetPrice()) {
        // Checked before each part is given, so the objective may turn ready only with the last
        // part of the price.
        EXPECT_FALSE(Objective().IsProgressReady());
        Give(part.Name(), part.Count());
    }
    EXPECT_TRUE(Objective().IsProgressReady());
    Tower().TryRepair(false);
    Restart();
    // The price is spent and the tower still under repair, so the objective is neither ready nor
    // complete.
    EXPECT_FALSE(Objective().IsProgressReady() || Objective().IsComplete());
    UnpackTower();
    EXPECT_TRUE(Objective().IsComplete() && isDoneTold);
}

TEST_F(RepairSteps, AnyOneOfTheKindCompletesTheComponentsObjectiveForGood) {
    Start(R"("questLogicRepairEntitySecond": { "Target": "gazebo" })");
    EXPECT_EQ(Objective().GetObjectivesCorrect(), "");
    EXPECT_FALSE(Objective().IsComplete());
    ComponentRepairable::RepairComplete(*Entities().GetEntities(&Kind("gazebo")).ToVector().back());
    EXPECT_TRUE(Objective().IsComplete() && isDoneTold);
    Restart();
    EXPECT_TRUE(Objective().IsComplete() && Objective().GetObjectivesInfo()->IsComplete());
}

TEST_F(RepairSteps, TheWayLeadsToTheOneThatHeHasBegunAndFirstToOneThatWaitsForHim) {
    Start(R"("questLogicRepairEntitySecond": { "Target": "gazebo" })");
    const auto gazebos = Entities().GetEntities(&Kind("gazebo")).ToVector();
    auto shown = [] {
        Objective().Show();
        return GameCamera::Instance()->CurrentShowTargets();
    };
    auto begin = [](EntityBase& ruin) {
        ComponentRepairable::StartTimer(ruin, *ruin.GetData<ComponentRepairableData>());
    };
    EXPECT_THAT(shown(), testing::ElementsAre(gazebos[0]->ViewGameObject()));
    begin(*gazebos[2]);
    EXPECT_THAT(shown(), testing::ElementsAre(gazebos[2]->ViewGameObject()));
    // gazebos[2] has a lead of 60, so it keeps its place although gazebos[1] comes earlier in the
    // list.
    Pass(60);
    begin(*gazebos[1]);
    EXPECT_THAT(shown(), testing::ElementsAre(gazebos[2]->ViewGameObject()));
}

class RepairStepsWithoutTarget : public RepairSteps, public testing::WithParamInterface<const char*> {};

// A quest without a fitting target counts as complete and is no longer active, but its 10 coins
// are not paid.
TEST_P(RepairStepsWithoutTarget, TheQuestIsDroppedUnpaid) {
    Start(GetParam());
    EXPECT_TRUE(QuestManager::Current()->IsComplete(Quest()));
    EXPECT_TRUE(QuestManager::Current()->ActiveQuests().empty());
    EXPECT_EQ(Count("coins"), 0);
}
// The gazebos are on the map, but only the logic for components finds them; as the target of the
// other logic they are as good as missing.
INSTANTIATE_TEST_SUITE_P(, RepairStepsWithoutTarget,
                         testing::Values(R"("questLogicRepairEntity": { "Target": "villa" })",
                                         R"("questLogicRepairEntity": { "Target": "gazebo" })",
                                         R"("questLogicRepairEntitySecond": { "Target": "manor" })"));

TEST_F(RepairSteps, ARunningQuestWhoseTargetIsGoneIsDroppedAtTheNextLoad) {
    Start(R"("questLogicRepairEntity": { "Target": "clock_tower" })");
    Tower().Destroy();
    Restart();
    EXPECT_TRUE(QuestManager::Current()->IsComplete(Quest()));
    EXPECT_EQ(Count("coins"), 0);
}

TEST_F(RepairSteps, AScriptRepairsARuinForNothingAndWaitsUntilItStands) {
    Start(R"("tutorialActionPause": {})");
    auto& script = Build<TutorialBase>(R"({ "tutorialBase": {}, "children": [ { "tutorialActionPause": {} },
        { "tutorialActionForceRepair": {} }, { "tutorialConditionEntityRepaired": {} } ] })");
    script.Begin();
    // The pause holds the script until its targets are set by hand. The gazebo and the empty
    // target must not keep it from ending once the tower stands.
    script.Targets() = {&Find("gazebo"), nullptr, &Tower()};
    script.CurrentStage()->Complete();
    EXPECT_TRUE(Tower().IsRepairing() && script.IsPlaying());
    UnpackTower();
    EXPECT_FALSE(script.IsPlaying());
}

TEST_F(RepairSteps, AScriptTellsWhetherThePlayerHasBegunOnARuin) {
    Start(R"("tutorialActionPause": {})");
    auto& script = Build<TutorialBase>(R"({ "tutorialBase": {}, "children": [ { "tutorialActionPause": {} },
        { "tutorialConditionRepairBegun": {} } ] })");
    // Tells whether the condition let the script pass within two frames. The answer is read before
    // Stop(), which ends a script that still waits so that the next call can begin it again.
    auto isBegun = [&](EntityBase* target) {
        script.Begin();
        script.Targets() = {target};
        script.CurrentStage()->Complete();
        Frames(2);
        const bool wentOn = !script.IsPlaying();
        script.Stop();
        return wentOn;
    };
    EntityBase& gazebo = Find("gazebo");
    EXPECT_FALSE(isBegun(&Tower()) || isBegun(&gazebo));
    Tower().TryRepair(true);
    ComponentRepairable::StartTimer(gazebo, *gazebo.GetData<ComponentRepairableData>());
    EXPECT_TRUE(isBegun(&Tower()) && isBegun(&gazebo));
    // A ruin already repaired counts as begun, and an empty target passes too, so neither blocks a
    // script.
    ComponentRepairable::RepairComplete(gazebo);
    EXPECT_TRUE(isBegun(&gazebo) && isBegun(nullptr));
}

}
