/*
 * Tests two quest objectives that follow tourists: one is met by sending a tourist to an
 * attraction, the other by completing his order. SetUp registers a quest with both before the town
 * starts, and the tests restart the game between steps to see which progress is kept and which
 * must not be counted again.
 */
#include "TouristsTest.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"

namespace {

class TouristObjective : public TouristsTest {
protected:
    void SetUp() override {
        Data("tables/quests/send.json", R"({ "id": 1, "stages": [{ "children": [
            { "questLogicTouristSend": {} }, { "questLogicQuestsComplete": { "generator": "test30001", "Count": 1 } },
            { "tutorialActionPause": {} } ] }] })");
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [{ "Key": "line", "UseQuestPending": false, "quests": ["send"] }] } })");
        StartTrains();
    }
    // Index 0 is the sending task and 1 the completion task, in the order of the JSON. The task is
    // looked up on each call because a restart replaces the quest objects.
    static QuestLogic& Task(size_t index = 0) {
        return *QuestManager::Current()->GetActive(QuestDatabase::Instance()["send"])->GetStage(0)->logic.at(index);
    }
};

int updates;
void CountUpdate() { ++updates; }

TEST_F(TouristObjective, IsDoneByTheFirstTouristWhoIsSentAndNotByALoadThatBooksAnew) {
    EXPECT_EQ(Task().GetObjectivesInfo()->Progress, 0);
    NewGuest();
    // Booked before anybody listened
    EntityTouristController::OnSpotBooked.Clear();
    ASSERT_TRUE(SendTo(*Guest(), Slide()));
    // Loading books the guest's place again, now with the objective listening. That booking must
    // not pass for a newly sent tourist.
    Restart();
    ASSERT_TRUE(IsInside(*Guest()));
    EXPECT_FALSE(Task().IsComplete());

    QuestLogic::OnGlobalProgressUpdate.Add<&CountUpdate>();
    Create<EntityTourist>("lady").TakeQuest(&Swing());
    EXPECT_TRUE(Task().IsComplete());
    EXPECT_EQ(updates, 1);
    Restart();
    EXPECT_TRUE(Task().IsComplete());
}

TEST_F(TouristObjective, WhoIsPaidForAsksForNothingMoreAndCountsWhenHeComesOut) {
    Give("plum", 9);
    NewGuest();
    ASSERT_TRUE(SendTo(*Guest(), Slide()));
    EXPECT_TRUE(Task(1).IsProgressReady());
    // One plum is requested although nine are in store: a request reflects the unpaid order, not a
    // shortage.
    EXPECT_EQ(Items().GetItemRequested(ItemId("plum")), 1);
    Guest()->StartJob();
    // Checked once directly after paying and once more after a restart, since a loaded paid order
    // must not ask for its plum again.
    for (bool isRestarted : {false, true}) {
        if (isRestarted) Restart();
        RunFor(0.5);
        EXPECT_FALSE(Task(1).IsProgressReady());
        EXPECT_EQ(Items().GetItemRequested(ItemId("plum")), 0);
    }
    Skip(61);
    RunFor(1.1);
    EXPECT_TRUE(Task(1).IsComplete());
}

}
