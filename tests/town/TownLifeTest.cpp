/*
 * Plays out town life in game time and checks who appears, where units walk and when obstacles
 * count. The fixtures register their entity kinds before the town starts, since the town data
 * refers to them by name. Spawner tests read the result through the set of citizen names, Walker
 * tests through a unit's IsMoving and its position, and obstacle tests through the WalkObstacle
 * below an entity's view. The timing limits follow from the waits and speeds in the fixture data,
 * so a change there means working them out again.
 */
#include "engine/object/Fields.h"
#include "engine/walk/WalkObstacle.h"
#include "support/TestInterface.h"
#include "support/TownsfolkTest.h"
#include "town/life/CitizenSpawner.h"
#include "town/life/WalkableUnit.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/ITargetedWindow.h"
#include "ui/windows/WindowBase.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Names one entity as its target. A test sets target before Open, since a unit has to find itself
// among the targets when the window opens. With target null the list still has one element, an
// empty reference.
class WindowOnAnimal : public WindowBase, public ITargetedWindow {
    OBJECT(WindowOnAnimal, WindowBase)
public:
    std::vector<Ref<EntityBase>> GetTargets() const override { return {target}; }
    Ref<EntityBase> target;
};
FIELDS(WindowOnAnimal)

namespace {

class Spawner : public TownsfolkTest {
protected:
    // The text goes between the brackets of the mobs array, so callers pass objects separated by
    // commas and without brackets of their own.
    void Start(std::string_view mobs) {
        for (const char* name : {"bob", "cid", "dot"}) Citizen(name);
        StartTown(Format(R"({ "citizenSpawner": { "mobs": [{0}] } })", mobs));
    }
    // Also guards against doubles: a second citizen of the same name fails the insert, so each
    // call checks that every kind is there at most once.
    static std::set<std::string> Townsfolk() {
        std::set<std::string> names;
        for (EntityCitizen* citizen : Entities().GetEntities<EntityCitizen>())
            EXPECT_TRUE(names.insert(citizen->Name()).second);
        return names;
    }
    // So many runs that no kind is left out by chance.
    static void RunOften() {
        for (int run = 0; run < 8; ++run) {
            // Each round raises a level-up and then plays 36 frames of 0.5 seconds. That is 18
            // seconds a round and 144 in all.
            Player::OnLevelUp(Me());
            Frames(36, 0.5);
        }
    }
};

class Walker : public TownsfolkTest {
protected:
    // The kinds hen and stray are alike, but walkTargets gives points to hen alone, which leaves
    // stray with nowhere to go. The pup has no points either; it has a home, the kennel's child
    // named play.
    Walker() {
        for (const char* name : {"hen", "stray"})
            EntityKind(name,
                       R"({ "components": { "MAP": { "Size": [1, 1, 1], "IsDynamic": true, "FocusOnTap": false } },
                "prefab": { "use": "characters/Goose", "townUnit": { "Speed": 2, "WaitMin": 2, "WaitMax": 2 } } })");
        EntityKind("kennel", R"({ "components": { "MAP": { "Size": [2, 1, 2] } },
            "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "storage_barn" }, "children": [
                { "name": "play" },
                { "name": "pup", "parts": [{ "is": "Unit", "WaitMin": 1, "WaitMax": 1 },
                                           { "is": "WalkableUnit", "townUnit": "#pup", "home": "#play" }] }] } })");
        StartTown(R"({ "walkTargets": { "targets": [{ "unit": "hen", "points": [
                { "point": "#west", "distRandom": 1 }, { "point": "#east", "distRandom": 1 }] }] },
              "children": [{ "name": "west", "position": [-10, 0, 0] }, { "name": "east", "position": [10, 0, 0] }] },)" +
                  TestInterface::Alone(R"({ "use": "widgets/Window", "parts": ["WindowOnAnimal"] })"));
        TestInterface::Settle();
    }
    // Dereferences without a check, so the entity must have a view that carries a TownUnit.
    static TownUnit& UnitOf(const EntityBase& entity) { return *entity.GetViewComponent<TownUnit>(); }
};

using Obstacles = TownsfolkTest;

}

TEST_F(Spawner, AKindComesOnceWhenThePlayerHasItsLevelQuestsAndBuildings) {
    Data("tables/quests/errand.json", R"({ "id": 30000 })");
    Start(R"({ "Entity": "ann", "HomePoint": [3, 0, 4] }, { "Entity": "bob", "Level": 2 },
             { "Entity": "cid", "PlayerGot": ["hut"] }, { "Entity": "dot", "NeededQuests": ["errand"] })");
    RunFor(0.6);
    EXPECT_THAT(Townsfolk(), IsEmpty());
    ASSERT_TRUE(RunUntil([] { return !Townsfolk().empty(); }, 0.5));
    EXPECT_LT(Distance(Find("ann"), {3, 0, 4}), 0.1);
    RunOften();
    // The other three wait: bob for level 2, cid for a hut, dot for the errand quest.
    EXPECT_THAT(Townsfolk(), ElementsAre("ann"));

    Find("ann").Destroy();
    Create("hut", {9, 0, 9});
    // Put there by hand while its hut stands as well. If the spawner made another, the insert in
    // Townsfolk would fail.
    Create("cid");
    Me().SetLevel(2);
    RunOften();
    // Destroyed after her one appearance, ann does not come back, and dot still lacks its quest.
    EXPECT_THAT(Townsfolk(), ElementsAre("bob", "cid"));
}

TEST_F(Spawner, TheTownFillsAgainAfterALoadOrAVisitAndNoOrderIsDoubled) {
    Start(R"({ "Entity": "ann" })");
    auto expectAnn = [](size_t orders) {
        RunFor(2);
        EXPECT_THAT(Townsfolk(), ElementsAre("ann"));
        EXPECT_EQ(Tasks::Active()->ActiveQuests().size(), orders);
    };
    expectAnn(1);
    // Static because the handler is a template argument and so cannot capture a local.
    static int rejections = 0;
    Tasks::OnGlobalQuestReject.Add<+[] { ++rejections; }>();
    SaveAndReload();
    expectAnn(1);
    VisitFriend();
    expectAnn(0);
    ReturnHome();
    expectAnn(1);
    EXPECT_EQ(rejections, 0);
    // After one reload and two changes of town, ann must be listed as a customer once, not once
    // per arrival.
    EXPECT_EQ(EntityCitizen::CurrentCustomers.size(), 1u);
}

TEST_F(Spawner, SwitchedOffItRemovesThoseItMadeButNothingSaved) {
    Start(R"({ "Entity": "ann" }, { "Entity": "rock" })");
    RunOften();
    Create("bob");
    CitizenSpawner::Instance()->SetSpawningEnabled(false);
    RunFor(10);
    EXPECT_THAT(Townsfolk(), ElementsAre("bob"));
    // The order that ann brought outlives her removal.
    EXPECT_EQ(Book().ActiveQuests().size(), 1u);

    ASSERT_TRUE(RunUntil(
        [] {
            // Off and on again in each attempt, so that every attempt gives the spawner a new
            // start.
            for (bool enabled : {false, true}) CitizenSpawner::Instance()->SetSpawningEnabled(enabled);
            RunFor(6);
            return Townsfolk().contains("ann");
        },
        60));
    // Townsfolk counts citizens only, so the rock needs its own check: all that switching neither
    // loses nor doubles it.
    EXPECT_EQ(Entities().CountOf(&Kind("rock")), 1);
}

TEST_F(Walker, ItStrollsBetweenItsPointsAndWithoutAnyItStands) {
    EntityBase &hen = Create("hen"), &stray = Create("stray", {0, 0, 5});
    std::set<bool> sides;
    for (int leg = 0; leg < 8; ++leg) {
        ASSERT_TRUE(RunUntil([&] { return UnitOf(hen).IsMoving(); }, 2.1));
        // The points are 20 apart and each may shift by 1, so a leg is about 22 long at most. At
        // speed 2 that takes 11 seconds, just inside the limit.
        ASSERT_TRUE(RunUntil([&] { return !UnitOf(hen).IsMoving(); }, 12));
        EXPECT_NEAR(std::abs(hen.Position().x), 10, 1.2);
        EXPECT_NEAR(hen.Position().z, 0, 1.2);
        sides.insert(hen.Position().x > 0);
    }
    // The set holds true for the east and false for the west, so two entries mean that both points
    // were visited.
    EXPECT_EQ(sides.size(), 2u);
    EXPECT_TRUE(TookOneError("no walk points"));
    EXPECT_LT(Distance(stray, {0, 0, 5}), 0.01);
}

TEST_F(Walker, AStuckOneGivesUpItsLeg) {
    TownUnit& unit = UnitOf(Create("hen"));
    // In 8 seconds this covers about 0.3, while the nearest point is some 9 away. The leg can
    // therefore end only by being given up.
    unit.Speed = 0.04f;
    ASSERT_TRUE(RunUntil([&] { return unit.IsMoving(); }));
    // The first check only finds that it has left its place.
    RunFor(7.9);
    EXPECT_TRUE(unit.IsMoving());
    EXPECT_TRUE(RunUntil([&] { return !unit.IsMoving(); }, 1.5));
    // Giving up is followed by the usual wait of 2 seconds and a new leg.
    EXPECT_TRUE(RunUntil([&] { return unit.IsMoving(); }, 2.1));
}

TEST_F(Walker, ATapStopsItAndItsWindowHoldsIt) {
    EntityBase &hen = Create("hen"), &other = Create("rock", {5, 0, 5});
    TownUnit& unit = UnitOf(hen);
    static int taps = 0;
    MapOf(hen).OnSelectSecond.Add<+[] { ++taps; }>();
    WorldTouches::LookAt({});
    ASSERT_TRUE(RunUntil([&] { return unit.IsMoving(); }));
    WorldTouches::Tap(hen.Position() + AxisUp * 0.4f);
    EXPECT_FALSE(unit.IsMoving());
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(MapOf(hen).OnSelectFirst.Any(false, /*isCurrentPlayer*/ false));

    auto& window = *GUIManager::GetWindow<WindowOnAnimal>();
    // The window on the other entity comes first, to show that an open window alone does not hold
    // the hen.
    for (EntityBase* target : {&other, &hen}) {
        ASSERT_TRUE(RunUntil([&] { return unit.IsMoving(); }));
        window.target = target;
        window.Open();
        EXPECT_EQ(unit.IsMoving(), target == &other);
        RunFor(target == &hen ? 10 : 0.5);
        // Cleared before Close, so the hold has to end although the window no longer names the
        // hen.
        window.target = nullptr;
        window.Close();
        TestInterface::Settle();
    }
    // The wait after the window is longer than the usual 2 seconds: it still stands after 3 and
    // walks by 4.1.
    RunFor(3);
    EXPECT_FALSE(unit.IsMoving());
    EXPECT_TRUE(RunUntil([&] { return unit.IsMoving(); }, 1.1));
}

TEST_F(Walker, OneWithAHomeIsCarriedAlongAndStaysThere) {
    EntityBase& kennel = Create("kennel");
    Unit& pup = *kennel.GetViewComponentInChildren<Unit>();
    for (bool confirmed : {true, false}) {
        ASSERT_TRUE(RunUntil([&] { return pup.IsMoving(); }));
        Carry(kennel, kennel.Position() + Vector3(6, 0, -5));
        WorldTouches::Release();
        // Taken in local space after the release, with the move not yet confirmed. Four seconds
        // are well over the pup's wait of 1, so without the hold it would have set off.
        const Vector3 held = pup.GetObject().LocalPosition();
        RunFor(4);
        EXPECT_EQ(pup.GetObject().LocalPosition(), held);
        confirmed ? Map::Instance()->DragAccept(false) : Map::Instance()->DragCancel(false);
        ASSERT_TRUE(RunUntil([&] { return pup.IsMoving(); }, 3));
        RunFor(4);
        // Measured against where the kennel stands now, which is the new place after an accept and
        // the former one after a cancel.
        EXPECT_LT(glm::distance(pup.GetObject().Position(), kennel.Position()), 1.6f);
    }
}

TEST_F(Obstacles, OneIsOffDuringADragAndOnAgainInItsPresentSizeHoweverThatEnds) {
    StartTown();
    Create("shed");
    EXPECT_FALSE(Create("rock", {9.5, 0, 9.5}).GetViewComponentInChildren<WalkObstacle>());
    Restart();
    // Looked up again, because the restart builds the entities anew and earlier references are
    // gone.
    EntityBase& shed = Find("shed");
    // The argument includes inactive objects, so a switched-off second obstacle would be counted
    // too.
    ASSERT_EQ(shed.ViewGameObject()->GetComponentsBelow<WalkObstacle>(true).size(), 1u);
    WalkObstacle& obstacle = *shed.GetViewComponentInChildren<WalkObstacle>();
    EXPECT_EQ(obstacle.center, Vector3(0, 1.5, 0));

    for (bool confirmed : {false, true}) {
        Carry(shed, {3, 0, -4});
        WorldTouches::Release();
        // Flipped in mid-drag, which swaps the sides. The cancel in the first pass undoes it,
        // leaving 4 by 2; the accept in the second keeps it, giving 2 by 4.
        ViewOf(shed).SetFlipped(true);
        EXPECT_FALSE(obstacle.IsEnabled());
        confirmed ? Map::Instance()->DragAccept(false) : Map::Instance()->DragCancel(false);
        EXPECT_TRUE(obstacle.IsEnabled());
        EXPECT_EQ(obstacle.size, confirmed ? Vector3(2, 3, 4) : Vector3(4, 3, 2));
    }
}
