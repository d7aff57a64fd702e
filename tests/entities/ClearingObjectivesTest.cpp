/*
 * Checks quest objectives that are met by clearing the map: a garbage count, a list of kinds to
 * destroy and one chosen target to collect. The first test builds an objective on its own and
 * works out its target. The others call Start, which runs the objective between two pauses of a
 * quest: completing the first pause hands it the turn, and the second one playing shows that it is
 * done.
 */
#include "CollectablesTest.h"

#include "entities/collectables/QuestLogicClearGarbage.h"
#include "entities/collectables/QuestLogicDestroyObject.h"
#include "entities/construction/EntityBuilder.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"

class ClearingObjectives : public CollectablesTest {
protected:
    ClearingObjectives() {
        Collectable("stump", "EntityGarbage", "");
        Collectable("rock", "EntityGarbage", R"("livesMax": 2)");
        Building("hut", R"("Size": [1, 1, 1])");
        HideData("tables/quests");
    }

    // The objective stands between two pauses, in a quest that begins with the game.
    void Start(std::string_view objective, std::vector<std::string_view> kinds) {
        // Only {0} is filled in, so the objective is a bare JSON member. The order of the children
        // matters: GiveItItsTurn and IsPassed find the pauses at 0 and 2.
        Data("tables/quests/tidy.json", Format(R"({ "id": 1, "stages": [ { "children": [
            { "tutorialActionPause": {} }, { {0} }, { "tutorialActionPause": {} } ] } ] })",
                                               objective));
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true, "MaxQuestsActive": 1,
            "QuestGroups": [ { "Key": "side", "quests": ["tidy"], "UseQuestPending": false } ] } })");
        StartOnMap(Placed(std::move(kinds)) + std::string(toolAnimations));
    }
    static QuestActions& Stage() {
        auto* running = QuestManager::Current()->GetActive(QuestDatabase::Instance()["tidy"]);
        if (!running) throw std::runtime_error("The quest isn't running");
        return *running->GetStage(0);
    }
    static QuestLogic& Logic() { return *Stage().logic.at(0); }
    static void GiveItItsTurn() { Stage().GetObject().Children().at(0)->GetComponent<TutorialStage>()->Complete(); }
    static bool IsPassed() { return Stage().GetObject().Children().at(2)->GetComponent<TutorialStage>()->IsPlaying(); }
    static std::string Progress() {
        auto line = Logic().GetObjectivesInfo();
        return Format("{0}/{1}", line->Progress, line->MaxProgress);
    }
};

TEST_F(ClearingObjectives, TheGarbageTargetFollowsWhatIsInReach) {
    StartOnMap(Placed(std::vector<std::string_view>(12, "stump")));
    auto& logic = Build<QuestLogicClearGarbage>(R"({ "active": false, "questLogicClearGarbage": {} })");
    // The targets fit 3 plus koef times what lies beyond 3, without the fraction and cut to
    // MaxAmount: 11 in reach at 0.5 give 3 + 4 = 7, 10 give 6.5 and so 6, and 11 at koef 1 are cut
    // to 5.
    const struct {
        int reachable;
        float koef;
        int most, target;
    } cases[] = {{11, 0.5f, 100, 7}, {10, 0.5f, 100, 6}, {11, 0, 100, 3}, {11, 1, 5, 5}, {2, 0.5f, 100, 2}};
    for (const auto& c : cases) {
        for (int number = 1; number <= 12; ++number)
            MapOf(*Number(number)).IsClickableSet(&Me(), number <= c.reachable, 1);
        logic.FirstObjectvie().Koef = c.koef;
        logic.FirstObjectvie().MaxAmount = c.most;
        logic.InitObjectives(true);
        EXPECT_EQ(logic.Obj()->GarbageCount, c.target);
        EXPECT_EQ(logic.ShouldAbandon(), c.target < 3);
    }

    // The counts fit twice the target times the rate, rounded up: 14 * 0.5 = 7, and 14 * 0.3 = 4.2
    // becomes 5.
    logic.Obj()->GarbageCount = 7;
    logic.RewardPerClick = {Stack("coins", 0.5), Stack("gems", 0.3)};
    EXPECT_EQ(logic.GetBonusReward().at(0).Count(), 7);
    EXPECT_EQ(logic.GetBonusReward().at(1).Count(), 5);

    // The record holds no count, so the 7 gives way to 1, and the huge progress is brought into
    // range.
    logic.Deserialize({{"obj", JsonObject{{"p", 1e30}}}});
    EXPECT_EQ(logic.Obj()->GarbageCount, 1);
    EXPECT_LE(logic.Obj()->Progress, EntityIDs::MaxNumber);
}

TEST_F(ClearingObjectives, GarbageCountsBeforeItsTurnAndOverALoadInTheMiddleOfTheWork) {
    Start(R"("questLogicClearGarbage": { "Objectives": [ {} ] })", {"stump", "stump", "rock"});
    Number(1)->Collect(true);
    // The rock has 2 lives, so this adds nothing to the progress yet.
    Number(3)->Collect(true);
    RunFor(4.2);
    EXPECT_EQ(Progress(), "1/3");
    Number(2)->Collect(true);
    // The stump's 4-second animation is cut short here, yet the stump counts, and only once.
    Restart();
    EXPECT_EQ(Progress(), "2/3");

    VisitFriend();
    Number(1)->Destroy();
    ReturnHome();
    EXPECT_EQ(Progress(), "2/3");

    GiveItItsTurn();
    EXPECT_FALSE(IsPassed());
    Number(3)->Collect(true);
    RunFor(4.2);
    EXPECT_TRUE(IsPassed());
}

TEST_F(ClearingObjectives, DestroyedTargetsCountButNotSitesOtherKindsOrALoad) {
    Start(R"("questLogicDestroyObject": { "Objectives": [ { "targets": ["stump", "hut", "hut"] } ] })",
          {"stump", "rock", "hut"});
    EXPECT_EQ(Progress(), "0/3");
    EXPECT_EQ(Logic().GetObjectivesInfo()->Text, "Remove what is in the way");
    // Neither the rock nor the site adds anything. The one standing hut fills both entries that
    // name it, which takes 0/3 to 2/3.
    Number(2)->Destroy();
    EntityBuilder::CreateStatic(Kind("hut"), {-4.5f, 0, 0.5f}, true)->Destroy();
    Find("hut").Destroy();
    EXPECT_EQ(Progress(), "2/3");
    SaveAndReload();
    EXPECT_EQ(Progress(), "2/3");

    // This makes it 3/3, but the quest can't move on before the objective has its turn.
    Number(1)->Collect(true);
    RunFor(4.2);
    EXPECT_FALSE(IsPassed());
    GiveItItsTurn();
    EXPECT_TRUE(IsPassed());
}

TEST_F(ClearingObjectives, AStepWaitsForItsOwnTargetToBeCollected) {
    Start(R"("tutorialConditionEntityCollected": {})", {"stump", "rock"});
    Stage().Targets() = {Number(2)};
    GiveItItsTurn();
    Number(1)->Collect(true);
    EXPECT_FALSE(IsPassed());
    // The rock still has a life left and its tool is at work: the collect is what counts, not the
    // removal.
    Number(2)->Collect(true);
    EXPECT_TRUE(IsPassed());
}
