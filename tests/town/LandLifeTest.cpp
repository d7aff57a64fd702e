/*
 * Tests the deer, the cleaner and the mower that live on land which isn't open yet. What they do
 * follows from the state of the areas: TryUnlock pays and starts a timer, and called again after
 * it has run out it opens the land, while SetUnlocked opens it directly. SetUp builds a new map
 * for each test, and the tests then let time pass and ask where the animals are at home, which
 * workers exist and how many puffs are seen.
 */
#include "engine/anim/Animator.h"
#include "engine/scene/Pool.h"
#include "support/MapObjectTest.h"
#include "town/land/EntityAreaAnimal.h"
#include "town/land/EntityAreaCleaner.h"
#include "town/land/EntityMower.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitAppearance.h"
#include "world/areas/AreaManager.h"

using testing::AnyOf, testing::ElementsAre, testing::IsEmpty;

namespace {

// Global because the listener is a plain function without an object; SetUp empties it for each
// test.
std::vector<int> areasSelected;
void HearSelected(Area& area) { areasSelected.push_back(area.Index()); }

// Areas of 6 by 6: 0 is open, 1 lies east of it, 2 west, and 3 beyond 1. A mower works on 1.
class LandLife : public MapObjectTest {
protected:
    void SetUp() override {
        Building("hut", R"("Size": [2, 2, 2])");
        // As large as a whole area, so that one hall leaves no free cell on it.
        Building("hall", R"("Size": [6, 2, 6])");
        std::string areas;
        // The areas are centred on their positions: with x at 6 and a width of 6, area 1 reaches
        // from 3 to 9, which takes in the mower at 5.5.
        for (auto [index, x] : {std::pair{0, 0}, {1, 6}, {2, -6}, {3, 12}})
            areas += Format(R"({ "name": "a{0}", "position": [{1}, 0, 0],
                                 "area": { "index": {0}, "Size": [6, 1, 6], "UnlockedByDefault": {2} } },)",
                            index, x, index == 0 ? "true" : "false");
        StartOnMap(Format(
            R"({ "use": "services/Pricing" }, { "use": "village/Walking" },
            { "areaManager": { "allAreas": ["#a0", "#a1", "#a2", "#a3"], "areas": ["#a0", "#a1", "#a2", "#a3"],
                               "CustomController": "#prices" }, "children": [{0}
              { "name": "prices", "areaInfoByOrder": { "OrderedInfo": [{ "Price": { "coins": 1 }, "UnlockTime": 600 }] } }] },
            { "entityAreaAnimalSpawner": { "AreaAnimal": "deer" }, "areaMobGenerator": { "cleanerData": "land_worker" },
              "entityPlacements": { "placements": [{ "number": 1, "kind": "mower", "Position": [5.5, 0, 1.5] }] } })",
            areas));
        Give("coins", 100);
        areasSelected.clear();
        // AddOnce guards against a second entry of the same listener and doesn't remove it after
        // one call: the test of the mower hears two selections.
        AreaManager::OnAreaSelected.AddOnce<&HearSelected>();
    }

    static Area& At(int index) { return *AreaManager::GetArea(index); }
    template <class T> static std::vector<T*> All() { return Entities().GetEntities<T>().ToVector(); }
    // Sorted, so that a test needn't know the order in which the entities are kept. Each animal
    // must have an area here.
    static std::vector<int> Homes() {
        std::vector<int> homes;
        for (const EntityAreaAnimal* animal : All<EntityAreaAnimal>()) homes.push_back(animal->GetArea()->Index());
        std::ranges::sort(homes);
        return homes;
    }
    static TownUnit& UnitOf(const EntityBase& entity) { return *entity.GetViewComponent<TownUnit>(); }
    // Needs an entity with a view, since the state is read from the animator of what is shown.
    static bool IsInState(const EntityBase& entity, std::string_view state) {
        return entity.GetViewComponentInChildren<UnitAppearance>()->Animator->CurrentState().shortNameHash ==
               NameHash(state);
    }
    static int Puffs() {
        int count = 0;
        // Children that aren't active are left out, so an effect that has been switched off no
        // longer counts.
        for (const SceneObject* effect : Pool::Get("particles").GetObject().Children())
            count += effect->IsActive() && effect->Name() == "Puff";
        return count;
    }
};

}

TEST_F(LandLife, AnimalsLiveOnWhatCanBeBoughtNextAndMoveWhenItIsBought) {
    // Three deer share the two areas next to the open one, and neither of these may stay empty.
    // Area 3 has only 1 beside it, which is still closed.
    const auto spread = AnyOf(ElementsAre(1, 1, 2), ElementsAre(1, 2, 2));
    EXPECT_THAT(Homes(), spread);
    SaveAndReload();
    EXPECT_THAT(Homes(), spread);
    VisitFriend();
    EXPECT_THAT(Homes(), IsEmpty());
    ReturnHome();
    EXPECT_THAT(Homes(), spread);

    Frames(400, 0.1);
    for (const EntityAreaAnimal* animal : All<EntityAreaAnimal>())
        EXPECT_TRUE(animal->GetArea()->IsInside(animal->Position()));

    // Nobody may buy 3 yet, so there is no neighbour to prefer.
    At(1).TryUnlock();
    EXPECT_THAT(Homes(), ElementsAre(2, 2, 2));
    // Gives them 25 seconds to walk over, as the home changes at once but the position doesn't.
    Frames(250, 0.1);
    for (const EntityAreaAnimal* animal : All<EntityAreaAnimal>())
        EXPECT_TRUE(At(2).IsInside(animal->Position())) << animal->Position().x;
    At(2).TryUnlock();
    // With the timers of 1 and 2 running and 3 not yet for sale, no area is left for them.
    EXPECT_THAT(Homes(), IsEmpty());
}

TEST_F(LandLife, TheyPreferANeighbourAndTrotThere) {
    At(1).SetUnlocked(true);
    // The reload spreads the deer anew, now that area 1 is open and 3 can be bought.
    SaveAndReload();
    At(0).Neighbours = {&At(3), &At(2)};
    for (EntityAreaAnimal* animal : All<EntityAreaAnimal>()) animal->ChangeArea(At(2));
    // Of these two neighbours 0 is already open, so 3 is the only one that all the deer can
    // prefer.
    At(2).Neighbours = {&At(0), &At(3)};
    At(2).TryUnlock();
    EXPECT_THAT(Homes(), ElementsAre(3, 3, 3));
    // After so few frames they are still on their way, which is when the speed of moving applies.
    Frames(3);
    for (const EntityAreaAnimal* animal : All<EntityAreaAnimal>()) {
        EXPECT_TRUE(UnitOf(*animal).IsMoving());
        EXPECT_FLOAT_EQ(UnitOf(*animal).Speed, EntityAreaAnimal::MovingSpeed);
    }
}

TEST_F(LandLife, WithoutAFreeCellAnAnimalRestsAndTriesAgain) {
    EntityAreaAnimal& animal = *All<EntityAreaAnimal>().front();
    // The hall stands before the animal is sent there, so it finds no free cell from the start.
    EntityBase& hall = Create("hall", {-6, 0, 0});
    animal.ChangeArea(At(2));
    Frames(200, 0.1);
    EXPECT_FALSE(UnitOf(animal).IsMoving());
    hall.Destroy();
    // Nothing tells the animal that the hall is gone; it has to find the free cells by trying
    // again within 25 seconds.
    EXPECT_TRUE(RunUntil([&] { return UnitOf(animal).IsMoving(); }, 25));

    // As a cutscene hides it, in the middle of its way.
    animal.ViewGameObject()->SetActive(false);
    Frames(200, 0.1);
    animal.ViewGameObject()->SetActive(true);
    EXPECT_TRUE(RunUntil([&] { return UnitOf(animal).IsMoving(); }, 25));
}

TEST_F(LandLife, ACleanerWorksWhileTheTimerRunsAndTheMowerUntilItsEnd) {
    EntityMower& mower = *All<EntityMower>().front();
    EXPECT_TRUE(IsInState(mower, "Mow"));
    WorldTouches::LookAt(mower.Position());
    WorldTouches::Tap(mower.Position());
    EXPECT_THAT(areasSelected, ElementsAre(1));
    // The false it returns means that the tap isn't used up.
    EXPECT_FALSE(mower.OnSelect(false)) << "on a friend's farm the tap goes on";
    const EntityAreaAnimal& animal = *All<EntityAreaAnimal>().front();
    WorldTouches::LookAt(animal.Position());
    // Aims a little above the animal's position, to hit its body and not the ground beneath.
    WorldTouches::Tap(animal.Position() + Vector3(0, 0.4f, 0));
    EXPECT_THAT(areasSelected, ElementsAre(1, animal.GetArea()->Index())) << "it is meant for the land";

    At(1).TryUnlock();
    At(1).SpeedUpTapTap();
    ASSERT_EQ(All<EntityAreaCleaner>().size(), 1u);
    EXPECT_TRUE(At(1).IsInside(All<EntityAreaCleaner>().front()->Position()));
    // Runs out the UnlockTime of 600. The cleaner then leaves and the mower stops, but the area
    // waits for the second TryUnlock below.
    Skip(600);
    RunFor(1.5);
    EXPECT_THAT(All<EntityAreaCleaner>(), IsEmpty());
    Frames(100, 0.1);
    EXPECT_TRUE(IsInState(mower, "off"));

    Frames(50, 0.1);
    const int before = Puffs();
    // The reference to the mower is of no use once it is destroyed, whereas a Ref turns false.
    const Ref<EntityMower> leaving = &mower;
    At(1).TryUnlock();
    EXPECT_EQ(Puffs(), before + 2) << "its own, and the area's";
    // The mower outlives its puff for a while: it is still there after 0.4 seconds and gone after
    // 0.6.
    RunFor(0.4);
    EXPECT_TRUE(leaving);
    RunFor(0.2);
    EXPECT_FALSE(leaving);
}

TEST_F(LandLife, ATimerThatIsLoadedBringsItsCleanerAfterAllThatWasSaved) {
    const EntityID hut = Create("hut", {0, 0, 0}).ID();
    At(1).TryUnlock();
    // One hut is created before the timer starts and one after it, so the cleaner comes between
    // two entities that are saved. If a load brought it before them, it could take the ID of a
    // hut.
    Create("hut", {2, 0, 2});
    // The second round loads what was saved after the first load, which shows whether cleaners or
    // deer add up.
    for (int load = 0; load < 2; ++load) {
        SaveAndReload();
        EXPECT_EQ(All<EntityAreaCleaner>().size(), 1u);
        EXPECT_EQ(All<EntityAreaAnimal>().size(), 3u);
        EXPECT_EQ(Entities().GetEntityByID(hut)->Name(), "hut");
        EXPECT_EQ(Entities().CountOf(&Kind("hut")), 2);
    }
    VisitFriend();
    EXPECT_THAT(All<EntityAreaCleaner>(), IsEmpty());
    ReturnHome();
    EXPECT_EQ(All<EntityAreaCleaner>().size(), 1u);

    EXPECT_EQ(All<EntityMower>().size(), 1u);
    // The 700 seconds away outlast the timer of 600, and here the load itself opens the land,
    // without a second TryUnlock.
    Restart(700);
    EXPECT_TRUE(At(1).Unlocked());
    EXPECT_THAT(All<EntityAreaCleaner>(), IsEmpty());
    EXPECT_THAT(All<EntityMower>(), IsEmpty());
}

TEST_F(LandLife, OnLandThatOpensAtOnceTheyVanishOnce) {
    std::vector<Ref<EntityAreaAnimal>> animals;
    for (EntityAreaAnimal* animal : All<EntityAreaAnimal>()) {
        animal->ChangeArea(At(2));
        animals.push_back(animal);
    }
    At(2).SetUnlocked(true);
    At(0).SetUnlocked(false);  // a neighbour tells again that 2 is open
    // One puff for each deer; hearing of the open area a second time must not add three more.
    EXPECT_EQ(Puffs(), 3);
    // Halting their walk while they vanish must not keep them from being gone 0.6 seconds later.
    for (EntityAreaAnimal* animal : animals) UnitOf(*animal).Stop();
    RunFor(0.6);
    EXPECT_THAT(All<EntityAreaAnimal>(), IsEmpty());
}
