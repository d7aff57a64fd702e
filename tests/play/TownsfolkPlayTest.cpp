/*
 * Watches the people of the town: citizens, customers at the shops and a goose. The tests let game
 * time run in small steps, or answer orders by touches, and then compare positions, stocks, open
 * windows and the lengths of lists. Live is the long run that two of them share; it adds to visits
 * and checks at its steps that a citizen who can be seen isn't inside a building. Several tests
 * refuse orders on purpose, because people who wait would otherwise hold their places.
 */
#include "app/NamedThings.h"
#include "camera/ExShow.h"
#include "camera/GameCamera.h"
#include "core/collections/ExList.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/walk/WalkObstacle.h"
#include "entities/characters/EntityCitizen.h"
#include "entities/producers/EntityProducer.h"
#include "game_economy/customers/CustomerSpawner.h"
#include "game_economy/customers/EntityCustomer.h"
#include "play/PlayTest.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "town/life/WalkableUnit.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitAppearance.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

namespace {

class Townsfolk : public PlayTest {
protected:
    // A player who fills an order now and then, so that people also go inside.
    void Live(int seconds) {
        // Ids of the citizens who can't be seen just now. Erasing gives 1 at the step when one of
        // them is seen again and 0 at the steps after it, so a visit counts once, when it ends.
        // Who is still inside when the time is up isn't counted.
        std::set<uint64_t> inside;
        for (int tenth = 0; tenth < seconds * 10 && !HasFailure(); ++tenth) {
            Frames(1, 0.1);
            // With ten steps to a second, 150 steps are 15 seconds, and the first refusal falls on
            // step 0 if somebody waits by then.
            if (tenth % 150 == 0 && !EntityCitizen::CurrentCustomers.empty())
                EntityCitizen::CurrentCustomers.front()->TryRejectQuest();
            for (EntityCitizen* citizen : PlayerEntities::Current()->GetEntities<EntityCitizen>()) {
                if (!citizen->ViewObject()) inside.insert(citizen->Id());
                else visits += int(inside.erase(citizen->Id())), ExpectOutside(*citizen, citizen->Target());
            }
        }
    }

    static EntityCitizen& FirstCustomer() {
        EXPECT_TRUE(RunUntil([] { return !EntityCitizen::CurrentCustomers.empty(); }, 60));
        return *EntityCitizen::CurrentCustomers.at(0);
    }

    // Looks up what stands on the node under the walker. Open ground, the building he is bound for
    // and his own map object are fine. Over anything else he must be near the spot before its
    // entrance, which leaves room for the doorstep but not for a way through the walls.
    static void ExpectOutside(const EntityBase& walker, const EntityBase* allowed = nullptr) {
        auto* standing = dynamic_cast<MapObject*>(Map::Instance()->NodeAt(walker.Position())->GetObject());
        // An order may reach him in the doorway, where he then greets without a target.
        if (!standing || standing->Entity() == allowed || standing->Entity() == &walker) return;
        const ComponentMapObjectData& onMap = *standing->Data();
        EXPECT_TRUE(onMap.GotEntrance() && glm::distance(walker.Position(), onMap.PreEntrancePosition()) < 2.3f)
            << walker.Name() << " walks through " << standing->Entity()->Name() << " at " << walker.Position().x << ", "
            << walker.Position().z;
    }

    int visits = 0;
};
using SlowTownsfolk = Townsfolk;

}

TEST_F(Townsfolk, WhatHasJustComeIsHardlyAskedForUntilHeHasSomeOrTheNextLevel) {
    Launch(4);
    // Draws 200 orders from each of three sources, 600 in all, and gathers the names of the goods.
    // A set is enough, since the test asks whether a good turns up, not how often.
    auto wishes = [] {
        std::set<std::string> goods;
        for (const char* kind : {"citizens", "customer_groceries", "board_harbour"})
            for (int i = 0; i < 200; ++i) {
                const SharedOrder order = TaskDatabase::Instance()[kind]->Generate();
                for (const QuestTask& task : order->Tasks) goods.insert(task.Name());
            }
        return goods;
    };
    // Giving a negative count empties the stock: with 3 in store this plays "give butter -3". The
    // orders depend on what he has, so both goods must start at none.
    for (const char* good : {"butter", "croissant"}) Play(Format("give {0} {1}", good, -Count(good)));
    EXPECT_THAT(wishes(), testing::AllOf(testing::Contains("cheese"), testing::Not(testing::Contains("butter")),
                                         testing::Not(testing::Contains("croissant"))));
    Play("give butter 1");
    EXPECT_THAT(wishes(), testing::AllOf(testing::Contains("butter"), testing::Not(testing::Contains("croissant"))));
    // He still has no croissant here, so it is the level alone that brings it into the orders.
    Player::Current()->SetLevel(5);
    EXPECT_THAT(wishes(), testing::IsSupersetOf({"butter", "croissant"}));
}

// On one spot, one would seem to want what the other wants.
TEST_F(Townsfolk, WhoWaitsLeavesABodysWidthToTheNext) {
    Launch(10);
    constexpr float body = 0.6f;
    for (int seconds = 0; seconds < 900 && !HasFailure(); ++seconds) {
        // Ten frames of a tenth make one second, so the loop covers a quarter of an hour.
        Frames(10, 0.1);
        std::vector<EntityNPC*> waiting;
        for (EntityNPC* person : PlayerEntities::Current()->GetEntities<EntityNPC>())
            if (person->GetUnit() && !person->GetUnit()->IsMoving() && person->IsWaitingForQuest())
                waiting.push_back(person);
        // The pairs are compared in both directions, and a person with himself is let through, as
        // that distance is 0.
        for (const EntityNPC* one : waiting)
            for (const EntityNPC* other : waiting)
                EXPECT_TRUE(one == other || glm::distance(one->Position(), other->Position()) > body)
                    << one->Name() << " and " << other->Name();
        // Falls on seconds 14, 29, 44 and so on. Sending a random one away frees a place, so that
        // new neighbours meet during the run.
        if (seconds % 15 == 14 && !waiting.empty()) ExList::GetRandom(waiting)->TryRejectQuest();
    }
}

TEST_F(Townsfolk, WhoGreetsAtADoorStandsWhileHisWishIsSeen) {
    Launch(3);
    EntityCitizen& citizen = FirstCustomer();
    for (const auto& greeting : UnitAppearance::States(citizen.GetUnit()->Appearance()->IdleAnimationStates())) {
        citizen.PlayHello(greeting.AnimationName.Text());
        // Seen twice for one greeting: after 3 seconds he must still stand, after 6 he must walk
        // again. The second look also makes sure that he is on his way before the next greeting
        // stops him.
        RunFor(3);
        EXPECT_FALSE(citizen.GetUnit()->IsMoving()) << greeting.AnimationName.Text();
        RunFor(3);
        EXPECT_TRUE(citizen.GetUnit()->IsMoving()) << greeting.AnimationName.Text();
    }
}

TEST_F(Townsfolk, ATapOnHimIsHisAndNotTheBuildingsBehind) {
    Launch(3);
    EntityCitizen& citizen = FirstCustomer();
    // The first round finds him with an order, so a tap opens his window and he doesn't greet. The
    // refusal at the end of that round takes the order away, and in the second the same tap opens
    // nothing and makes him play Hello.
    for (const auto& [wishes, behind] : {std::pair(true, "dairy"), {false, "bakery"}}) {
        Play(Format("look {0}\nwait 1", behind));
        citizen.StopMoving();
        // He is put in front of the building by hand, so he must have stopped first, or he would
        // walk out of the tap.
        citizen.ViewGameObject()->SetPosition(The(behind).Position() - Vector3(1.5f, 0, 1.5f));
        RunFor(0.1);
        // Aimed at his body and not at the ground under his feet.
        WorldTouches::Tap(citizen.Position() + Vector3(0, 0.55f, 0));
        RunFor(1);
        EXPECT_EQ(FindWidget("Customer/title") != nullptr, wishes);
        EXPECT_EQ(TestInterface::OpenWindows().empty(), !wishes);
        EXPECT_EQ(citizen.GetUnit()->Appearance()->Animator->CurrentState().shortNameHash == NameHash("Hello"), !wishes);
        Tidy();
        citizen.TryRejectQuest();
    }
}

TEST_F(Townsfolk, CitizensComeVisitHousesAndWalkThroughNone) {
    Launch(8);
    // Comes before the walk, so that a building without an obstacle is named here and doesn't show
    // up later as somebody walking through it. Things that move and things one tile wide need
    // none.
    for (MapObject* object : MapObject::ObjectList())
        if (!object->IsDynamic() && object->MapSize().x > 1)
            ASSERT_TRUE(object->GetObject().GetComponentBelow<WalkObstacle>())
                << "village/TownLife doesn't list the folder of " << object->Entity()->Name();
    Live(100);
    EXPECT_GE(PlayerEntities::Current()->GetEntities<EntityCitizen>().size(), 3u);
    EXPECT_GT(visits, 0);
}

TEST_F(Townsfolk, OneIsServedAnotherBuysForGemsAThirdIsRefusedAndTheLastWaits) {
    Launch(7);  // at level 6 his first experience brings the question for a rating
    // Names and answers belong together by index, and so do the comparisons with i further down.
    const char* const names[] = {"martha", "tom", "lily", "otto"};
    // Which of them the town has brought so far is chance. Side by side, none hides another.
    float side = -3;
    // The offset grows just for those who are created: if two are missing they stand at 0 and 3,
    // whichever two they are.
    for (const char* name : names)
        if (PlayerEntities::Current()->CountOf(&Kind(name)) == 0)
            EntityBase::Create(&Kind(name), {-0.5f, 0, side += 3});
    RunFor(8);
    // Taken once before the first answer, so a zoom that one of them fails to give back also shows
    // in the rounds after it.
    const float zoom = GameCamera::Instance()->ZoomTarget();
    const char* const answers[] = {"drag needs/tile 800 600", "drag needs/tile 800 600\n wait 1\n tap Dialog/buttons",
                                   "tap Customer/refuse", "tap Customer/wait"};
    for (int i = 0; i < 4; ++i) {
        auto& citizen = dynamic_cast<EntityCitizen&>(*NamedThings::Entity(names[i]));
        const SharedOrder order = citizen.Quest();
        const Item wanted = order->Tasks[0], pay = order->Rewards[0];
        PlayerItems& items = *PlayerItems::Current();
        items.AddItems(QuestHelper::ToItems(order->Tasks), nullptr, ProcessMethod::NoCheck);
        // The second has none of the first good he wants, so the drag leads to a dialog, and its
        // button fills the order for gems.
        if (i == 1) items.RemoveItem(wanted.Id(), items.ItemCount(wanted.Id()));
        const double goods = items.ItemCount(wanted.Id()), coins = Count("coins"), gems = Count("gems");

        // As the button of a quest does.
        if (i == 2) ExShow::ShowObject(nullptr, &citizen), RunFor(2);
        Play(Format("tap {0}\n wait 1\n {1}\n wait 1.5", names[i], answers[i]));
        const bool filled = i < 2;
        EXPECT_EQ(order->IsComplete(), filled);
        EXPECT_EQ(citizen.Quest() == order, i == 3);
        // With 5 in stock and 3 wanted, 2 are left. For the second the stock is 0, and 0 - 3 is
        // held at 0, because gems paid for what was missing.
        EXPECT_EQ(items.ItemCount(wanted.Id()), filled ? std::max(goods - wanted.Count(), 0.0) : goods);
        EXPECT_EQ(Count("coins"), filled ? coins + pay.Count() : coins);
        EXPECT_EQ(Count("gems") < gems, i == 1);
        EXPECT_EQ(GameCamera::Instance()->ZoomTarget(), zoom);
        // The next one is tapped when this one has left his place or can't be seen any more.
        EXPECT_TRUE(RunUntil([&] { return !citizen.ViewObject() || citizen.GetUnit()->IsMoving(); }));
    }
}

TEST_F(Townsfolk, AGooseFromTheShopStrollsOnOpenLandAlsoAfterARestart) {
    Launch(9);
    Play(R"(look @8,-13
            tap MainDisplay/shop
            drag Shop/goose @8,-13
            wait 1)");
    for (int start = 0; start < 2; ++start) {
        // The second pass makes the same checks after a restart. A count of exactly 1 shows that
        // the goose was neither lost nor doubled, and she is looked up anew because the world has
        // been loaded again.
        if (start) LeaveFor(60);
        ASSERT_EQ(PlayerEntities::Current()->CountOf(&Kind("goose")), 1);
        EntityBase& goose = *NamedThings::Entity("goose");
        ASSERT_TRUE(RunUntil([&] { return goose.GetViewComponent<TownUnit>()->IsMoving(); }));
    }
    const auto& points = *WalkTargets::GetUnitPoints(&Kind("goose"));
    std::set<int> areas;
    // One draw could hit open land by luck. With 200 the points must spread over more than one
    // area, and none of these may still be locked.
    for (int draw = 0; draw < 200; ++draw) areas.insert(AreaManager::AreaGet(*points.GetRandomAvailiablePoint()));
    EXPECT_GT(areas.size(), 1u);
    for (int area : areas) EXPECT_TRUE(AreaManager::GetUnlocked(area)) << area;

    for (EntityData* kind : EntityDatabase::Instance()) {
        // Covers the whole database: a kind whose prefab can walk needs a home or points of its
        // own to walk to. Kinds without a prefab are passed over.
        const auto* walker = kind->Prefab() ? kind->Prefab()->GetComponentBelow<WalkableUnit>(true) : nullptr;
        if (walker) EXPECT_TRUE(walker->Home() || WalkTargets::GetUnitPoints(kind)) << kind->Name();
    }
}

TEST_F(SlowTownsfolk, AnHourGrowsNoList) {
    Launch(17);
    Live(3600);
    const size_t citizens = PlayerEntities::Current()->GetEntities<EntityCitizen>().size();
    EXPECT_GT(visits, 100);
    // Here 3600 is the owner's id by which the quests are counted, not the seconds of the run
    // above.
    EXPECT_LE(std::ranges::count(Tasks::Current()->ActiveQuests(), 3600, &QuestInfo::OwnerID), 6);
    // The unused bodies in the pool may not outnumber the citizens, however many visits there
    // were.
    EXPECT_LE(Pool::Find("Mobs")->GetObject().Children().size(), citizens);
}

TEST_F(Townsfolk, ACustomerOnHisWayKeepsHisPlaceOverARestart) {
    Launch(9);
    RunFor(2);
    ASSERT_EQ(CustomerSpawner::ActivePool.size(), 2u);
    // The refusal sends the first away, after which the last in the pool is one who is still
    // moving in.
    dynamic_cast<EntityCustomer&>(*CustomerSpawner::ActivePool[0]).TryRejectQuest();
    const EntityBase& coming = *CustomerSpawner::ActivePool.back();
    ASSERT_EQ(coming.CurrentEntityState(), EntityState::MOVE_IN);
    // The kind is kept and not the person, because he is looked up again after each of the three
    // restarts.
    const EntityData& kind = coming.GetEntityData();
    for (int i = 0; i < 3; ++i) {
        LeaveFor(1);
        RunFor(2);
        EXPECT_TRUE(CustomerSpawner::IsActive(*PlayerEntities::Current()->GetEntity(&kind))) << kind.Name();
    }
    EXPECT_EQ(CustomerSpawner::ActivePool.size(), 2u);
}
