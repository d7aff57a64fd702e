#include "core/language/Language.h"
#include "economy/experience/PlayerExperience.h"
#include "game_steps/achievements/AchievementManager.h"
#include "play/PlayTest.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestList.h"
#include "quests/lines/QuestManager.h"
#include "side_features/interiors/InteriorController.h"
#include "state/entities/EntityData.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/level_up/UILevelUpInterface.h"
#include "world/areas/AreaManager.h"

using QuestPlay = PlayTest;

TEST_F(QuestPlay, AnOfferIsAcceptedAndPaidOnceAlsoIfHeLeavesRightAfter) {
    Launch(5);
    const double coins = Count("coins"), bread = Count("bread");
    Play("tap questGiver/panel\ntap Quest/take");
    const double paid = Count("coins");
    EXPECT_GT(paid, coins);
    EXPECT_LT(Count("bread"), bread);
    LeaveFor(10);
    EXPECT_FALSE(FindWidget("quests/Button:2")) << "only the quest that runs beside it is left";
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
    EXPECT_TRUE(FindWidget("questGiver/panel"));
}

TEST_F(QuestPlay, TheManorPaysForWhatHeHasAchieved) {
    Launch(7);
    const double coins = Count("coins");
    Play("give wheat 200\nlook manor\ntap manor\ntap Achievements/claim");
    EXPECT_GT(Count("coins"), coins);
}

TEST_F(QuestPlay, WhoeverHasDoneAllQuestsIsAskedForWhatHisFarmCanDoAndPaidByHisLevel) {
    Launch(6);
    QuestManager& quests = *QuestManager::Current();
    for (const QuestList* line : quests.AllQuests())
        for (QuestData* quest : line->Quests())
            if (quest->Level <= 6) quests.MarkComplete(quest);
    while (quests.QuestPending()) quests.QuestPendingBegin();
    for (int turn = 0; turn < 8; ++turn) {
        ASSERT_EQ(quests.ActiveQuests().size(), 1u);
        QuestActionsOrder& running = *quests.ActiveQuests().front();
        SCOPED_TRACE(running.OwnerQuest->Name());
        EXPECT_TRUE(running.CanBeDoneNow());
        double experience = 0;
        for (const Item& item : running.Active()->GetReward())
            if (item.Id() == Item::ExperienceID()) experience = item.Count();
        EXPECT_TRUE(experience >= 5 && experience <= 60) << experience;
        running.IsComplete = true;  // without its reward
        quests.MarkComplete(running.OwnerQuest);
    }
}

// And he is told which one it was.
static void ExpectSettled(const char* quest) {
    const QuestData& settled = *QuestDatabase::Instance()[quest];
    EXPECT_TRUE(QuestManager::Current()->IsComplete(&settled));
    EXPECT_TRUE(SoaringText::Instance()->Shows(settled.Title.Text() + "\n" + Language::Get("quest_settled")));
}

TEST_F(QuestPlay, AnEndlessBarnThatWasBoughtSinceTheOfferSettlesItsQuest) {
    Launch(6);
    QuestManager& quests = *QuestManager::Current();
    PlayerItems::Current()->GetStorage("barn").SetStorageLevel(0);
    quests.MarkComplete(QuestDatabase::Instance()["small_paws"]);
    Play("wait 2\ntap questGiver/panel\nwait 2");
    ASSERT_EQ(quests.QuestPending(), QuestDatabase::Instance()["bigger_barn"]);
    Play("buy bundle_endless_barn\ntap TestStore/buy\nwait 2\ntap questGiver/panel\nwait 0.5");
    ExpectSettled("bigger_barn");
}

TEST_F(QuestPlay, NobodyIsAskedForWhatHeDidBeforeAndIsPaidAllTheSame) {
    auto accept = [](const char* earlier, const char* quest) {
        SCOPED_TRACE(quest);
        QuestManager& quests = *QuestManager::Current();
        if (earlier) quests.MarkComplete(QuestDatabase::Instance()[earlier]);
        Play("wait 2\ntap questGiver/panel\nwait 0.5");
        EXPECT_TRUE(quests.IsComplete(QuestDatabase::Instance()[quest]));
    };
    Launch(6);
    const double coins = Count("coins");
    accept("small_paws", "bigger_barn");
    EXPECT_GT(Count("coins"), coins);

    Launch(7);
    Play("give wheat 200");
    for (Achievement* achievement : AchievementManager::Current()->Achivements())
        while (achievement->CanClaim()) achievement->GetReward();
    accept(nullptr, "book_of_deeds");
}

TEST_F(QuestPlay, LandThatHeHasBoughtSinceTheOfferIsPaidForBeforeHisEyes) {
    Launch(3);
    ASSERT_EQ(QuestManager::Current()->QuestPending(), QuestDatabase::Instance()["over_the_fence"]);
    const double coins = Count("coins");
    AreaManager::GetArea(8)->SetUnlocked(true);
    Play(Format("give experience {0}", PlayerExperience::MaxExp() - Count("experience") - 1));
    LeaveFor(10);
    EXPECT_EQ(Level(), 3);
    Play("wait 2\ntap questGiver/panel\nwait 0.5");
    ExpectSettled("over_the_fence");
    EXPECT_GT(Count("coins"), coins);
    RunFor(3);
    EXPECT_TRUE(GUIManager::GetOpened<UILevelUpInterface>()) << "it completed the level";
}

TEST_F(QuestPlay, WhoFurnishedARoomBeforeItHeldPhotosFindsThemAllTheSame) {
    Launch(13);
    InteriorController::Current()->Deserialize({{"manor_parlour", JsonObject{{"lastRewardingStep", 10}}}});
    EXPECT_EQ(Count("old_photo"), 2) << "the third was for an earlier quest";
    LeaveFor(10);
    EXPECT_EQ(Count("old_photo"), 2);

    QuestManager& quests = *QuestManager::Current();
    QuestData* quest = QuestDatabase::Instance()["one_who_laughs"];
    quests.QuestBegin(quest);
    RunFor(0.5);
    EXPECT_TRUE(quests.GetReward(quests.GetActive(quest)));
    LeaveFor(10);
    EXPECT_EQ(Count("old_photo"), 0) << "Rosa has them";
}

// As saved before these quests brought what they ask to use.
TEST_F(QuestPlay, WhatWasDoneBeforeAnUpdateButNotClaimedIsPaidAfterIt) {
    Launch(17);
    QuestManager& quests = *QuestManager::Current();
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
        EXPECT_TRUE(quests.GetReward(line.GetActive(quest))) << name;
    }
}
