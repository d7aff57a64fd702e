/*
 * Walks the authored quest lines from line to quest to stage to task and judges them as a whole:
 * order of levels, variety, texts, counts, and whether every quest and kind of objective is used.
 * Those tests go through QuestManager and so start the game; the last one needs only the engine,
 * as it searches the raw JSON of quests and tutorials for the names of the town's features.
 */
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/DataFiles.h"
#include "game_steps/objectives/QuestLogicDoJob.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/EntityDatabase.h"
#include "support/GameTest.h"

using QuestLines = GameTest;

TEST_F(QuestLines, LeadOnWithoutAskingTheSameTwiceInARow) {
    StartGame();
    Frames(2);
    Player::Current()->SetLevel(20);
    for (const QuestList* line : QuestManager::Current()->AllQuests()) {
        int level = 0;
        std::string before;
        for (QuestData* quest : line->Quests()) {
            SCOPED_TRACE(quest->Name());
            // exchange hands back the level of the quest before and stores this one: 3, 5, 5
            // passes, 5 then 4 fails.
            EXPECT_GE(quest->Level, std::exchange(level, quest->Level)) << "An earlier one of a higher level hides it";
            std::string asked;
            QuestActions* paying = nullptr;
            for (QuestActions* stage : quest->Stages()) {
                for (QuestLogic* task : stage->logic) {
                    EXPECT_EQ(task->GetObjectivesCorrect(), "");
                    // Names that are put into a line may lack a text.
                    task->InitObjectives(false);
                    EXPECT_EQ(task->ObjectiveText().find("#!#"), std::string::npos) << task->ObjectiveText();
                    if (auto line = task->GetObjectivesInfo())
                        EXPECT_EQ(line->Hint.find("#!#"), std::string::npos) << line->Hint;
                    // Ends up as the last stage that has a task; stages without tasks are passed
                    // over. It is the one that must hold the reward receiver.
                    if (paying != stage) paying = stage;
                    // Only the kinds of the tasks are joined, in their order, so the same kind
                    // with another item or count is still a repeat.
                    asked += std::string(task->DynamicType().name) + ";";
                }
            }
            // Ends the test for a quest without tasks, since the next line follows the pointer.
            ASSERT_TRUE(paying);
            EXPECT_TRUE(paying->GetObject().GetComponentBelow<QuestActions::QuestRewardReciever>(true));
            // In winter somebody else always asks, photos turn up years apart, and long ones run beside others.
            const bool mayRepeat = line->Key == "winter" || line->Key == "leisure" || line->Key == "long";
            // The exchange stands left of the ||, so before moves on even in lines that may
            // repeat.
            EXPECT_TRUE(asked != std::exchange(before, asked) || mayRepeat)
                << "The quest before it in its line asks for the same kind of thing";
        }
    }
}

// One tap takes all that is ready in a building, and counts once: whoever filled the queue would be worse off.
TEST_F(QuestLines, CountTheJobsWhereSeveralEndInOneTap) {
    StartGame();
    Frames(2);
    Player::Current()->SetLevel(20);
    for (const QuestList* line : QuestManager::Current()->AllQuests())
        for (QuestData* quest : line->Quests())
            for (QuestActions* stage : quest->Stages())
                for (QuestLogic* task : stage->logic) {
                    auto* work = dynamic_cast<QuestLogicDoJob*>(task);
                    if (!work || work->Job != QuestLogicDoJob::JobKind::CollectDrop) continue;
                    // The objective has to be set up before its Obj() is read below.
                    work->InitObjectives(true);
                    for (const EntityData* kind : EntityDatabase::Instance()) {
                        const auto* queue = kind->GetData<ComponentJobQueueData>();
                        // By category, each building of that category is asked for; otherwise it
                        // is just the one kind that the objective names.
                        const bool isAsked = work->QuestKind == QuestLogicDoJob::SelectionKind::ByCategory
                                                 ? kind->Category() == work->Category
                                                 : kind == work->Obj()->EntityType;
                        // A single matching building with such a queue is enough to demand a count
                        // of 1 for the whole task.
                        if (isAsked && queue && queue->queueSlotsMax > 0)
                            EXPECT_EQ(work->Obj()->Count, 1) << quest->Name() << " at " << kind->Name();
                    }
                }
}

TEST_F(QuestLines, UseEveryQuestOnceAndEveryKindOfObjectiveAndHaveAQuestForEachLevel) {
    StartGame();
    Frames(2);
    std::vector<QuestData*> quests;
    std::set<std::string_view> asked;
    std::set<int> levels;
    for (const QuestList* line : QuestManager::Current()->AllQuests())
        for (QuestData* quest : line->Quests()) {
            quests.push_back(quest);
            // Winter quests don't fill a gap: a level that only they have is reported below.
            if (line->Key != "winter") levels.insert(quest->Level);
            for (QuestActions* stage : quest->Stages())
                for (QuestLogic* task : stage->logic) asked.insert(task->DynamicType().name);
        }
    // A count of 0 means that no line names the quest, 2 that it is named twice.
    for (QuestData* quest : QuestDatabase::Instance())
        EXPECT_EQ(std::ranges::count(quests, quest), 1) << "Lines of QuestManager.json that name " << quest->Name();
    for (int level = 1; level <= 20; ++level) EXPECT_TRUE(levels.contains(level)) << "Level " << level;
    // Without a server nobody could do these, and the line would stop there.
    const std::string_view needServer[] = {"QuestLogicFBConnect", "QuestLogicGainFriends", "QuestLogicGetFriendReward"};
    // Cuts both ways: the kinds listed above must not be asked for, and every other one must. A
    // new class derived from QuestLogic fails here until a quest uses it or the list names it.
    for (const TypeInfo* kind : Types::DerivedFrom<QuestLogic>())
        EXPECT_EQ(asked.contains(kind->name), std::ranges::count(needServer, kind->name) == 0) << kind->name;
}

// By a quest or a lesson that names it.
TEST_F(QuestLines, LeadToEverythingThatTheTownOffers) {
    StartEngine();
    std::string guidance;
    // All files become one long string, so it does not matter which of them names a thing, or
    // where.
    for (std::string_view folder : {"tables/quests", "templates/tutorials"})
        for (const std::string& file : DataFiles::List(folder)) guidance += DataFiles::Read(file).ToJson();
    for (const EntityData* kind : EntityDatabase::Instance()) {
        const std::string category = EntityDatabase::Instance().GetCategoryName(kind->Category());
        const bool isFeature = category == "factories" || category == "attractions" || category == "pets" ||
                               category == "roamers" || category == "strollers" || category == "town";
        // Nobody gets into the castle, and the stalls open with the station.
        if (!isFeature || kind->Name() == "old_castle" || kind->Name() == "tourist_stalls") continue;
        // The quotes make it match whole names: "pet" is not found in "pet_house".
        EXPECT_TRUE(guidance.find('"' + kind->Name() + '"') != guidance.npos)
            << "No quest or lesson leads to " << kind->Name();
    }
}
