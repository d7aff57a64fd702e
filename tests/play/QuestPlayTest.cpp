/*
 * Plays single quests from the offer to the payment, and above all those whose goal was reached
 * before they began. Such progress is set up directly, by unlocking an area or by loading saved
 * state, and then the reward has to come as usual. Some tests leave and return afterwards, to see
 * that nothing is paid or handed out twice.
 */
#include "game_steps/quests/QuestsInterface.h"
#include "play/PlayTest.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "side_features/interiors/InteriorController.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "world/areas/AreaManager.h"

using QuestPlay = PlayTest;

TEST_F(QuestPlay, AnOfferIsAcceptedAndPaidOnceAlsoIfHeLeavesRightAfter) {
    Launch(5);
    // Both are counted before the first tap, since the quest takes bread and pays coins in one
    // exchange.
    const double coins = Count("coins"), bread = Count("bread");
    Play("tap questGiver/panel\nwait 1\ntap quests/Button\nwait 1\ntap Quest/take");
    const double paid = Count("coins");
    EXPECT_GT(paid, coins);
    EXPECT_LT(Count("bread"), bread);
    LeaveFor(10);
    EXPECT_FALSE(FindWidget("quests/Button:2")) << "only the quest that runs beside it is left";
    // This is compared with the sum just after the payment, so a second payment on return fails as
    // well as a lost one.
    EXPECT_EQ(Count("coins"), paid);
}

TEST_F(QuestPlay, WhoOffersAQuestGivesWayToALineOnTheMap) {
    Launch(5);
    ASSERT_TRUE(RunUntil([] { return FindWidget("questGiver/panel"); }, 5));
    UITutorialInterface::Show("Tap it!", {}, UITutorialInterface::TutorialPosition::BottomLeft);
    RunFor(2);
    EXPECT_FALSE(FindWidget("questGiver/panel"));
    UITutorialInterface::Hide();
    RunFor(2);
    // The panel has to come back by itself once the line is hidden, with no new offer made.
    EXPECT_TRUE(FindWidget("questGiver/panel"));
}

TEST_F(QuestPlay, TheManorPaysForWhatHeHasAchieved) {
    Launch(7);
    const double coins = Count("coins");
    Play("give wheat 200\nlook manor\ntap manor\ntap Achievements/claim");
    EXPECT_GT(Count("coins"), coins);
}

TEST_F(QuestPlay, WhatHeHasDoneBeforeIsFoundDoneAndPaidInItsWindow) {
    Launch(3);
    QuestManager& quests = *QuestManager::Current();
    QuestData* quest = QuestDatabase::Instance()["over_the_fence"];
    // The test rests on this quest being the next one at level 3. Its area is unlocked while it is
    // still pending, so its goal is met before it is accepted.
    ASSERT_EQ(quests.QuestPending(), quest);
    AreaManager::GetArea(8)->SetUnlocked(true);
    const double coins = Count("coins");
    Play("wait 2\ntap questGiver/panel\nwait 0.5");
    ASSERT_TRUE(quests.IsPlaying(quest));
    // Accepting a quest that is already done must not pay yet. The coins come with the tap in its
    // window.
    EXPECT_EQ(Count("coins"), coins);
    QuestsInterface::Show(quests.GetActive(quest), true);
    Play("wait 0.5\ntap Quest/take");
    EXPECT_GT(Count("coins"), coins);
}

TEST_F(QuestPlay, WhoFurnishedARoomBeforeItHeldPhotosFindsThemAllTheSame) {
    Launch(13);
    // Loading the room at step 10 stands in for having furnished it earlier, without playing the
    // steps.
    InteriorController::Current()->Deserialize({{"manor_parlour", JsonObject{{"lastRewardingStep", 10}}}});
    EXPECT_EQ(Count("old_photo"), 2) << "the third was for an earlier quest";
    LeaveFor(10);
    // The same two photos must be there after the return: not lost, and not given again.
    EXPECT_EQ(Count("old_photo"), 2);

    QuestManager& quests = *QuestManager::Current();
    QuestData* quest = QuestDatabase::Instance()["one_who_laughs"];
    quests.QuestBegin(quest);
    RunFor(0.5);
    // The reward has to be granted half a second after the quest begins, with no step played for
    // it, because the photos are already held.
    EXPECT_TRUE(quests.GetReward(quests.GetActive(quest)));
    LeaveFor(10);
    EXPECT_EQ(Count("old_photo"), 0) << "Rosa has them";
}

// As saved before these quests brought what they ask to use.
TEST_F(QuestPlay, WhatWasDoneBeforeAnUpdateButNotClaimedIsPaidAfterIt) {
    Launch(17);
    QuestManager& quests = *QuestManager::Current();
    // The saved states go into the first line before its quests are begun, so that each quest can
    // pick up its own when it starts.
    QuestList& line = *quests.QuestGroups[0];
    line.Deserialize(JsonObject::FromJson(R"({"c":[],"s":[
        {"_i":8641,"s":0,"da":[{"d":[{"obj":{"l":1,"p":2,"t":2}}],"h":102,"l":3}]},
        {"_i":8646,"s":0,"da":[{"d":[{"obj":{"l":1,"p":1,"t":1}}],"h":102,"l":6}]},
        {"_i":8661,"s":0,"da":[{"d":[{"p":5}],"h":102,"l":6}]},
        {"_i":8658,"s":0,"da":[{"d":[{"c":true}],"h":102,"l":17}]},
        {"_i":8614,"s":1,"da":[{"d":[{}],"h":101,"l":10},{"d":[{"p":1}],"h":102,"l":10}]}]})"));
    for (std::string_view name :
         {"stumbling_blocks", "under_the_ivy", "fairy_on_the_oven", "new_swings", "round_and_round"}) {
        QuestData* quest = QuestDatabase::Instance()[name];
        line.BeginQuest(quest, true);
        RunFor(0.1);
        // Only a tenth of a second passes between beginning and claiming, so the reward can rest
        // on nothing but the loaded progress.
        EXPECT_TRUE(quests.GetReward(line.GetActive(quest))) << name;
    }
}
