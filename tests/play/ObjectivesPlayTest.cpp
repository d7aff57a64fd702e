/*
 * Plays quests picked by name and checks their progress, their reward and where "show me" leads.
 * Line replaces the quest data and has to come before Launch, so that the game starts with it.
 * After that a quest is begun, by a tap or by QuestBegin, and Running, Progress and Shown look at
 * its active stage. They need a quest that is running, and otherwise throw.
 */
#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "entities/characters/EntityCitizen.h"
#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/tourists/ITouristSpot.h"
#include "tourists/tourists/Train.h"
#include "ui/pointers/FloatingGUI.h"
#include "world/areas/AreaManager.h"

namespace {

class ObjectivesPlay : public PlayTest {
protected:
    // A line of those quests alone.
    static void Line(std::string_view quests, std::string_view members) {
        // The first argument becomes the content of a JSON list, so it takes quoted names with
        // commas between them. The second adds members to the group and can't be empty, because a
        // comma already stands before it.
        Data("templates/sections/QuestManager.json",
             Format(R"({ "questManager": { "isEnabled": true, "MaxQuestsActive": 9,
            "QuestGroups": [ { "Key": "only", "quests": [ {0} ], {1} } ] } })",
                    quests, members));
    }
    static QuestActionsOrder& Running(std::string_view name) {
        auto* running = QuestManager::Current()->GetActive(QuestDatabase::Instance()[name]);
        // Stops the test with the quest's name instead of going on with a null pointer.
        if (!running) throw std::runtime_error(Format("{0} isn't running", name));
        return *running;
    }
    static std::string Progress(std::string_view name) {
        // Only the first objective of the current stage counts, so the maximum changes when the
        // next stage begins.
        const QuestActions::Objective line = Running(name).Active()->GetObjectives().at(0);
        return Format("{0}/{1}", line.Progress, line.MaxProgress);
    }
    // The arrow's target.
    SceneObject* Shown(std::string_view name) {
        // Starts from a tidy screen, so that an earlier window or arrow isn't taken for the
        // answer. The result is null when the quest leads to a window such as the shop instead of
        // an object in the scene.
        Tidy();
        Running(name).Active()->GetObjectives().at(0).Show();
        RunFor(1.5);
        return FloatingGUI::GetTarget(Running(name).Active());
    }
};

TEST_F(ObjectivesPlay, AQuestOfTwoStagesIsPlayedOverARestartAndPaysOnce) {
    Line(R"("sweet_start")", R"("UseQuestPending": true)");
    Launch(5);
    // With UseQuestPending the quest is accepted by a tap here. The other tests turn it off and
    // call QuestBegin.
    Play("tap questGiver/panel\nwait 1");
    Buy("sugar_mill", {6, 0, -3});
    Play("skip 130\nwait 1");
    // A finished building isn't enough: the first stage ends when it is unwrapped, and the count
    // goes from 0/1 to 0/2.
    EXPECT_EQ(Progress("sweet_start"), "0/1");
    Unwrap("sugar_mill");
    EXPECT_EQ(Progress("sweet_start"), "0/2");
    Make(The("sugar_mill"), "sugar");
    LeaveFor(600);
    // Read before Collect, so the sugar counts while it still lies in the mill.
    EXPECT_EQ(Progress("sweet_start"), "1/2");
    Collect(The("sugar_mill"));
    Make(The("sugar_mill"), "sugar");

    // Worked out before the reward is taken, which has to be coins. With 200 coins and a reward of
    // 50, both checks expect 250; a second payment after the restart would make it 300.
    const double paid = Count("coins") + QuestDatabase::Instance()["sweet_start"]->Reward.at(0).Count();
    Play("tap quests/Button\nwait 1\ntap Quest/take\nwait 3");
    EXPECT_EQ(Count("coins"), paid);
    LeaveFor(10);
    RunFor(2);
    EXPECT_EQ(Count("coins"), paid);
    EXPECT_TRUE(QuestManager::Current()->IsComplete(QuestDatabase::Instance()["sweet_start"]));
}

TEST_F(ObjectivesPlay, ShowMeLeadsToTheShopOrTheBuildingTheCustomerOrTheLand) {
    Line(R"("sweet_start", "elbow_room", "bigger_barn", "fresh_daily", "good_neighbours", "pretty_village",
              "long_rows")",
         R"("MaxActive": 9, "UseQuestPending": false)");
    Launch(7);
    // Locked again before the quests begin, so that elbow_room has land to lead to.
    AreaManager::GetArea(9)->SetUnlocked(false);
    // The list leaves out pretty_village, which must nevertheless be running when Shown asks for
    // it below.
    for (const char* name : {"sweet_start", "elbow_room", "bigger_barn", "fresh_daily", "good_neighbours", "long_rows"})
        QuestManager::Current()->QuestBegin(QuestDatabase::Instance()[name]);
    const PlayerEntities& farm = *PlayerEntities::Current();
    // The same quest is asked three times as the mill comes into being: first it opens the shop,
    // then it points at the site, then at the finished building.
    EXPECT_FALSE(Shown("sweet_start"));
    EXPECT_TRUE(FindWidget("Shop"));
    Play("drag Shop/sugar_mill @6,-3\nwait 1");
    EXPECT_EQ(Shown("sweet_start"), farm.GetEntity("sugar_mill")->ViewGameObject()) << "the site";
    Play("skip 130\nwait 1");
    Unwrap("sugar_mill");
    EXPECT_EQ(Shown("sweet_start"), The("sugar_mill").ViewGameObject());

    // Several fields would do for long_rows. With the camera on the fifth, that one must be
    // chosen.
    GameCamera::Instance()->ShowInstant(All("field").at(4)->Position());
    EXPECT_EQ(Shown("long_rows"), All("field").at(4)->ViewGameObject());
    EXPECT_EQ(Shown("elbow_room"), &AreaManager::GetArea(9)->GetObject());
    EXPECT_EQ(Shown("bigger_barn"), farm.GetEntity("barn")->ViewGameObject());
    SceneObject* producer = Shown("fresh_daily");
    EXPECT_TRUE(producer == The("bakery").ViewGameObject() || producer == The("dairy").ViewGameObject());
    SceneObject* customer = Shown("good_neighbours");
    // Any citizen will do, as long as the arrow points at the view of one.
    EXPECT_TRUE(
        farm.GetEntity<EntityCitizen>([&](EntityCitizen& each) { return each.ViewGameObject() == customer; }));
    Shown("pretty_village");
    EXPECT_TRUE(FindWidget("Shop/well"));
}

TEST_F(ObjectivesPlay, ShowMeLeadsToWhereAGuestIsServed) {
    Line(R"("ten_more_guests")", R"("UseQuestPending": false)");
    Launch(11);
    QuestManager::Current()->QuestBegin(QuestDatabase::Instance()["ten_more_guests"]);
    // Without an attraction there is no object to point at yet.
    EXPECT_FALSE(Shown("ten_more_guests"));

    Tidy();
    Buy("carousel", {8, 0, -13});
    Skip(1000);
    RunFor(1.1);
    Unwrap("carousel");
    auto& centre = *EntityTouristController::Current();
    // Guests can be sent only after these steps: the vehicle has arrived, the tap has been made
    // and the job has come. Before that the list may be empty, and at(0) would throw.
    ASSERT_TRUE(RunUntil([&] { return centre.GotArrived() && centre.Vehicle()->Available(); }, 60));
    TapOn(centre);
    ASSERT_TRUE(RunUntil([&] { return centre.Job()->GotJob(); }, 30));
    EntityTourist& guest = *centre.Existing().at(0);
    EntityBase* carousel = PlayerEntities::Current()->GetEntity("carousel");
    // The guest is given the carousel directly, so that the expected target is known.
    guest.TakeQuest(dynamic_cast<ITouristTarget*>(carousel));
    ASSERT_TRUE(guest.Quest());
    EXPECT_EQ(Shown("ten_more_guests"), carousel->ViewGameObject());
}

TEST_F(ObjectivesPlay, ShowMeSellsAnotherOvenForABread) {
    Line(R"("rosa_breakfast")", R"("UseQuestPending": false)");
    Launch(15);
    QuestManager::Current()->QuestBegin(QuestDatabase::Instance()["rosa_breakfast"]);
    // No arrow in the scene, although bread is what the quest is about: it opens the shop, where
    // another bakery must be on offer.
    EXPECT_FALSE(Shown("rosa_breakfast"));
    EXPECT_TRUE(FindWidget("Shop/bakery"));
}

}
