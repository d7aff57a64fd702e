#include "quests/lines/QuestData.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "support/GameTest.h"

using QuestLines = GameTest;

TEST_F(QuestLines, LeadOnWithoutAskingTheSameTwiceInARow) {
    StartGame();
    Frames(2);
    for (const QuestList* line : QuestManager::Current()->AllQuests()) {
        int level = 0;
        std::string before;
        for (QuestData* quest : line->Quests()) {
            SCOPED_TRACE(quest->Name());
            EXPECT_GE(quest->Level, std::exchange(level, quest->Level)) << "An earlier one of a higher level hides it";
            std::string asked;
            QuestActions* paying = nullptr;
            for (QuestActions* stage : quest->Stages()) {
                for (QuestLogic* task : stage->logic) {
                    EXPECT_EQ(task->GetObjectivesCorrect(), "");
                    if (paying != stage) paying = stage;
                    asked += std::string(task->DynamicType().name) + ";";
                }
            }
            ASSERT_TRUE(paying);
            EXPECT_TRUE(paying->GetObject().GetComponentBelow<QuestActions::QuestRewardReciever>(true));
            // In winter it is always somebody else who asks.
            EXPECT_TRUE(asked != std::exchange(before, asked) || line->Key == "winter");
        }
    }
}
