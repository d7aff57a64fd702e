/*
 * Checks a quest task that counts collected clickers of groups 1 and 3, and the help it gives in
 * finding one. SetUp writes the quest and starts a scene with both groups and a group 2 that must
 * not count. The task sits between two pauses, so a test completes the first one to give it its
 * turn.
 */
#include "ClickersTest.h"

#include "camera/GameCamera.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"

namespace {

bool Refuse() { return false; }

// A quest that pauses, asks for two of the groups 1 and 3, and pauses again.
class ClickerObjective : public ClickersTest {
protected:
    void SetUp() override {
        Data("tables/quests/gather.json", R"({ "id": 1, "stages": [{ "children": [ { "tutorialActionPause": {} },
            { "questLogicUseClicker": { "ClickerTypes": [3, 1], "Count": 2, "ClickerHint": "butterflies_hint" } },
            { "tutorialActionPause": {} } ] }] })");
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [{ "Key": "line", "UseQuestPending": false, "quests": ["gather"] }] } })");
        Start({.temps = Icons(1, R"("MaxCount": 1)") + Icons(2),
               .areas = Spawner(1, InBox(1)) + Spawner(1, InBox(2)),
               .groups = R"({ "index": 3, "MaxCount": 1, "Clickers": ["hedgehog"] })"});
    }
    static QuestActions& Stage() {
        return *QuestManager::Current()->GetActive(QuestDatabase::Instance()["gather"])->GetStage(0);
    }
    static QuestLogic& Task() { return *Stage().logic.at(0); }
    static double Progress() { return Task().GetObjectivesInfo()->Progress; }
    static void GiveItsTurn() { Stage().CurrentStage()->Complete(); }
};

TEST_F(ClickerObjective, CountsItsGroupsFromTheQuestsBeginningUntilItIsDone) {
    EXPECT_EQ(Task().ObjectiveText(), "Find: Little finds");
    EXPECT_EQ(Task().GetObjectivesInfo()->Hint, Language::Get("butterflies_hint"));
    // Group 2 is not among the ClickerTypes, so these two collects make a progress of 1, counted
    // before the task has its turn.
    CollectOne(2);
    CollectOne(1);
    Restart();
    EXPECT_EQ(Progress(), 1);

    GiveItsTurn();
    ClickerManager::OnClicked.Add<&Refuse>();
    CollectOne(1);
    EXPECT_TRUE(Task().IsComplete()) << "a collect that somebody else refuses counts too";
    ClickerManager::OnClicked.Remove<&Refuse>();
    // With Refuse removed nobody listens any more, so the finished task has let go of the event.
    EXPECT_TRUE(ClickerManager::OnClicked.IsEmpty());

    Restart();
    GiveItsTurn();
    EXPECT_TRUE(Task().IsComplete());
}

TEST_F(ClickerObjective, ShowsWhatLiesStillBeforeWhatWanders) {
    auto shows = [](const SceneObject& object) {
        // The camera starts far away, so that being close afterwards is the work of Show.
        WorldTouches::LookAt({0, 0, 20});
        Task().Show();
        Play(3);
        return glm::distance(GameCamera::PointCamera(), object.Position()) < 2;
    };
    Play(3);
    EXPECT_TRUE(shows(Waiting(1).at(0)->GetObject()));
    // At 0 nothing replaces the icon that is collected next, which leaves the hedgehog to be
    // shown.
    Group(1).MaxCount = 0;
    CollectOne(1);
    Play(1);
    EXPECT_TRUE(shows(*Find("hedgehog").ViewGameObject()));
}

}
