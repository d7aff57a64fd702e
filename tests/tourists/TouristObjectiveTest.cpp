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
            { "questLogicTouristSend": {} }, { "tutorialActionPause": {} } ] }] })");
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [{ "Key": "line", "UseQuestPending": false, "quests": ["send"] }] } })");
        StartTrains();
    }
    static QuestLogic& Task() {
        return *QuestManager::Current()->GetActive(QuestDatabase::Instance()["send"])->GetStage(0)->logic.at(0);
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

}
