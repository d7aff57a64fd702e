/*
 * Runs yards that keep herds of animals against a real map, camera and job queues. The fixture
 * describes two kinds of animal and two of yard as JSON, and a test may add more before it calls
 * Start; only then can entities be created. Jobs are given to single animals, while the yard sums
 * up their states and raises its own events, which a listener writes down in order. Feeding an
 * animal is what sets it walking, so several tests feed one first and then look at its place or
 * its move routine.
 */
#include "entities/producers/EntityYard.h"

#include "ProducerTest.h"
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueDataHelper.h"
#include "engine/draw/SpriteRenderer.h"
#include "entities/producers/AnimalBubble.h"
#include "presentation/effects/Effects.h"
#include "state/items/ItemData.h"
#include "town/units/Unit.h"

using testing::ElementsAre;

namespace {

// Subscribes in its constructor, so it has to exist before the first yard does. As a member of the
// fixture it is built before the fixture's constructor body runs, and so hears everything from the
// start.
class Herdsman : public Object {
public:
    Herdsman() {
        EntityYard::OnStart.Add<&Herdsman::Started>(this);
        EntityYard::OnReady.Add<&Herdsman::Ready>(this);
        EntityYard::OnCollect.Add<&Herdsman::Collected>(this);
        EntityYard::OnIdle.Add<&Herdsman::Idle>(this);
        Effects::OnEffectRequested.Add<&Herdsman::Puffed>(this);
    }

    std::vector<std::string> story;
    std::vector<Vector3> puffs;

private:
    void Started() { story.push_back("start"); }
    void Ready() { story.push_back("ready"); }
    void Collected() { story.push_back("collect"); }
    void Idle() { story.push_back("idle"); }
    // Keeps only the place and drops the effect's name, so whatever effect is requested counts as
    // a puff.
    void Puffed(Vector3 at, std::string_view) { puffs.push_back(at); }
};

class Yard : public ProducerTest {
protected:
    Yard() {
        Animal("goat", R"("Mode": "Item", "ExtraDropData": "nail")");
        Animal("goose", R"("PassAllClicksToYard": false)");
        // A new pen starts with its minimum of two goats, which leaves one place for a goat that
        // comes later. A test that needs a full pen has to add exactly one.
        Pen("pen", R"("unitType": "goat", "minUnits": 2, "maxUnits": 3)");
        // The goose yard is full from the start, as its minimum equals its maximum. It also has
        // another prefab than the pens.
        Pen("run", R"("unitType": "goose", "minUnits": 1, "maxUnits": 1)", "village/Building");
    }
    void Animal(std::string_view name, std::string_view members) {
        // The members are pasted in as raw JSON text after a comma, without braces of their own.
        // The recipe takes 100 seconds, the figure that the Pass calls below add up to.
        EntityKind(name, Format(R"({ "behaviour": { "is": "EntityAnimal", {0} }, "prefab": "village/cow",
            "components": { "MAP": { "Size": [1, 1, 1] },
                            "JOB": { "RecipeList": [{ "Item": "loaf", "Components": { "rye": 1 }, "Time": 100 }] } } })",
                                members));
    }
    void Pen(std::string_view name, std::string_view members, std::string_view view = "village/Yard") {
        EntityKind(name, Format(R"({ "behaviour": { "is": "EntityYard", {0} }, "prefab": "{1}",
                                     "components": { "MAP": { "Size": [4, 1, 4] } } })",
                                members, view));
    }

    static void Feed(EntityAnimal* animal) { animal->Jobs()->AddJob(Good("loaf")); }
    static void Collect(EntityAnimal* animal) { animal->Jobs()->ClaimDrop({}); }
    // Takes the larger of the x and z distances and ignores height. The limit of 2 is half the
    // side of the 4 × 4 yard: an offset of (1.5, 0, -1.9) is inside, one of (0, 0, 2) isn't. The
    // animal must have a yard, since it is dereferenced unchecked.
    static bool IsInside(const EntityAnimal* animal) {
        Vector3 offset = glm::abs(animal->Position() - animal->Yard()->Position());
        return std::max(offset.x, offset.z) < 2;
    }
    // Gives IDs in herd order rather than pointers, because IDs can still be compared after a
    // restart or load has replaced the entities.
    static std::vector<EntityID> Herd(const EntityYard& yard) {
        std::vector<EntityID> ids;
        for (EntityAnimal* animal : yard.Units()) ids.push_back(animal->ID());
        return ids;
    }

    // A yard here covers 8 to 12 on both axes and so stays clear of one at the origin, which ends
    // at 2.
    static constexpr Vector3 Far{10, 0, 10};
    Herdsman herdsman;
};

TEST_F(Yard, AnswersForItsAnimalsAsAWhole) {
    Start();
    auto& pen = Create<EntityYard>("pen");
    ASSERT_EQ(pen.Units().size(), 2);
    EntityAnimal *first = pen.Units()[0], *second = pen.Units()[1];
    Feed(first);
    Pass(50);
    Feed(second);
    // The first goat has now had its 100 seconds and is done, the second is halfway. The yard
    // still counts as working, and no "ready" is heard until the last fed animal has finished.
    Pass(50);
    EXPECT_THAT(herdsman.story, ElementsAre("start", "start"));
    EXPECT_TRUE(pen.IsWorking() && !pen.IsReady());
    Pass(50);
    Collect(first);
    Collect(second);
    // Starts and collections are told for each animal, but "ready" and "idle" only once for the
    // herd: when nobody is working any more, and when the last product is gone.
    EXPECT_THAT(herdsman.story, ElementsAre("start", "start", "ready", "collect", "collect", "idle"));
    EXPECT_TRUE(pen.IsIdle());
    EXPECT_EQ(Count("nail"), 2);
}

TEST_F(Yard, KeepsItsHerdThroughASaveEvenAboveALoweredLimit) {
    Pen("small_pen", R"("unitType": "goat", "minUnits": 1, "maxUnits": 1)");
    Start();
    auto* pen = &Create<EntityYard>("pen", Far);
    // The loose goat joins the only pen there is, which brings the herd to its maximum of three.
    Create("goat");
    // Its job is saved with it, and is what makes this goat walk again after the load further
    // down.
    Feed(pen->Units()[1]);
    std::vector<EntityID> herd = Herd(*pen);
    ASSERT_EQ(herd.size(), 3);
    std::string saved = SavedSection("en").ToJson(), penKind = Format(R"("sId":{0})", Kind("pen").id);
    EXPECT_THAT(saved, testing::HasSubstr(Format(R"("un":[{0},{1},{2}])", herd[0], herd[1], herd[2])));

    Restart();
    EXPECT_EQ(Herd(Find<EntityYard>("pen")), herd);

    // Swaps the kind's ID in the saved text, so the same record of three goats is read by a pen
    // that allows one. The limit must hold back newcomers only, never drop animals that were
    // already there.
    LoadEntities(saved.replace(saved.find(penKind), penKind.size(), Format(R"("sId":{0})", Kind("small_pen").id)));
    pen = &Find<EntityYard>("small_pen");
    EXPECT_EQ(Herd(*pen), herd);
    EXPECT_TRUE(std::ranges::all_of(pen->Units(), IsInside));
    EXPECT_TRUE(pen->Units()[1]->GetViewComponent<Unit>()->IsMoveRoutineActive());
    // Putting animals in their places during a load must not send the camera to them, unlike a
    // purchase.
    EXPECT_FALSE(GameCamera::Instance()->IsShowing());
}

TEST_F(Yard, ForgetsAnimalsThatAreGone) {
    Start();
    auto& pen = Create<EntityYard>("pen");
    EntityID lost = pen.Units()[0]->ID(), kept = pen.Units()[1]->ID();
    pen.Units()[0]->Destroy();
    Frames();
    EXPECT_THAT(Herd(pen), ElementsAre(kept));
    EXPECT_FALSE(pen.JobsGotDrop());

    JsonArray saved;
    // The list names a goat that is gone, the yard itself, which is no animal, and a goat that is
    // already in the herd. Only the last may count, and only once.
    for (EntityID id : {lost, pen.ID(), kept}) saved.Add(id);
    pen.AfterDeserialize({{"un", saved}});
    EXPECT_THAT(Herd(pen), ElementsAre(kept));
}

TEST_F(Yard, WithoutAGraphItsAnimalsStillStandInside) {
    Start();
    EXPECT_TRUE(IsInside(Create<EntityYard>("run", Far).Units()[0]));
}

TEST_F(Yard, ABoughtAnimalJoinsTheNearestWithRoomAndIsShownThere) {
    Start();
    auto &near = Create<EntityYard>("pen"), &far = Create<EntityYard>("pen", Far);
    RunFor(3);
    // Creates a goat without a yard and lets OnBuild find one. The puffs are cleared in between,
    // so those seen afterwards belong to this purchase. The result is a Ref because it turns empty
    // if the goat doesn't survive.
    auto buy = [&] {
        Ref<EntityAnimal> goat = dynamic_cast<EntityAnimal*>(EntityBase::Create(&Kind("goat"), {2, 0, 2}));
        goat->OnBuild();
        herdsman.puffs.clear();
        RunFor(3);
        return goat;
    };
    // From (2, 0, 2) the near pen is about 2.8 away and the far one about 11.3. The first goat
    // fills the near pen with 2 + 1 = 3, so the second has to go to the far one.
    EXPECT_EQ(buy()->Yard(), &near);
    Ref<EntityAnimal> second = buy();
    EXPECT_EQ(second->Yard(), &far);
    ASSERT_EQ(herdsman.puffs.size(), 1);
    EXPECT_TRUE(SamePosition(herdsman.puffs[0], second->Position()));
    // Both pens now hold three of three, so a third goat finds no place and is gone again.
    EXPECT_FALSE(buy());

    near.Units()[0]->Destroy();
    Feed(second);
    // Adding an animal to another yard also takes it out of its former one, so it is never in two
    // herds. It was fed before, so it can walk over.
    near.UnitAdd(second, false);
    RunFor(15);
    EXPECT_TRUE(near.UnitExist(second) && !far.UnitExist(second) && IsInside(second));

    // After a load it is seen before a yard that was built later.
    auto& newest = Create<EntityYard>("pen", -Far);
    newest.UnitAdd(second, false);
    EntityID moved = second->ID();
    SaveAndReload();
    EXPECT_TRUE(Entities().GetEntityByID(moved)->GetViewComponent<Unit>()->IsMoveRoutineActive());
}

TEST_F(Yard, AnAnimalIsPlacedOnFreeGroundOrItsOwnKindOfYardWhileOneHasRoom) {
    Building("shed", R"("Size": [2, 2, 2])");
    Start();
    auto &pen = Create<EntityYard>("pen"), &run = Create<EntityYard>("run", Far);
    EntityBase& shed = Create("shed", {-8, 0, 0});
    // Asks the same question that the map asks when something is to be placed on a node.
    auto allows = [&](const EntityBase& entity, Vector3 at) {
        return Map::IsNodeAvailable.Allow(ViewOf(entity), *Map::Instance()->NodeAt(at));
    };
    EntityAnimal& goat = *pen.Units()[0];
    const Vector3 free{0, 0, -8};
    EXPECT_TRUE(allows(goat, free) && allows(goat, pen.Position()));
    for (const Vector3& at : {free, pen.Position()}) {
        // Enters the goat on the node first, so the node is occupied by the very animal that asks.
        // It must be removed again before the next place is tried.
        Map::Instance()->ObjectAdd(&ViewOf(goat), Map::Instance()->NodeAt(at), 0);
        EXPECT_TRUE(allows(goat, at)) << "where it is carried itself";
        Map::Instance()->ObjectRemove(&ViewOf(goat));
    }
    EXPECT_FALSE(allows(goat, run.Position()) || allows(goat, shed.Position()));
    // The only goose yard is full, so a goose may not even be put on free ground. The goat above
    // may, as its pen has one place left. The rule binds animals alone, as the shed shows.
    EXPECT_FALSE(allows(*run.Units()[0], free));
    EXPECT_TRUE(allows(shed, free));
}

TEST_F(Yard, TakesTheTapsOnItsAnimals) {
    Start();
    auto &pen = Create<EntityYard>("pen"), &run = Create<EntityYard>("run", Far);
    for (const char* part : {"", "reach"}) {
        SCOPED_TRACE(part);
        auto reachesYard = [&](EntityYard& yard, bool isLongPress) {
            SceneObject* target = yard.Units()[0]->ViewGameObject();
            if (*part) target = target->FindChild(part);
            // The camera may replace the target it is handed, so comparing it afterwards tells who
            // gets the tap. Goats pass every tap on, while the geese keep short ones and hand on
            // only long presses.
            GameCamera::CheckClickAllowed(target, isLongPress);
            return target == yard.ViewGameObject();
        };
        EXPECT_TRUE(reachesYard(pen, false));
        EXPECT_FALSE(reachesYard(run, false));
        EXPECT_TRUE(reachesYard(run, true));
    }
}

TEST_F(Yard, OnlyAFedAnimalWalksAndNotWhileItsYardIsDragged) {
    Start();
    auto& pen = Create<EntityYard>("pen");
    RunFor(3);
    EntityAnimal *fed = pen.Units()[0], *hungry = pen.Units()[1];
    auto walks = [&](EntityAnimal* animal) {
        // Measured from the yard, so that being carried along with it doesn't count as walking.
        auto place = [&] { return animal->Position() - pen.Position(); };
        return RunUntil([&, before = place()] { return !SamePosition(place(), before); }, 6);
    };
    Feed(fed);
    EXPECT_TRUE(walks(fed));
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0);
    EXPECT_FALSE(walks(hungry));

    Carry(pen, {4, 0, 0});
    // Letting go doesn't end the drag: the yard still waits for its new place to be settled, and
    // the animals stand still until DragCancel.
    WorldTouches::Release();
    EXPECT_FALSE(walks(fed));
    Map::Instance()->DragCancel(true);
    EXPECT_TRUE(walks(fed));
    EXPECT_TRUE(IsInside(fed));

    Pass(100);
    EXPECT_FALSE(walks(fed));
    Animator& mood = *fed->ViewGameObject()->FindChild("body/facing/gait/mood")->GetComponent<Animator>();
    EXPECT_TRUE(mood.CurrentState().IsName("ready"));
    Collect(fed);
    RunFor(1);
    EXPECT_TRUE(mood.CurrentState().IsName("hungry"));
}

TEST_F(Yard, ItsBubbleVisitsTheHungryAndTheReadyInTurn) {
    Start();
    auto& pen = Create<EntityYard>("pen");
    Create("goat");
    EntityAnimal *hungry = pen.Units()[0], *busy = pen.Units()[1], *ready = pen.Units()[2];
    busy->Jobs()->AddJob(1000, ItemId("loaf"), 1);
    ready->Jobs()->SetDrop({Stack("loaf", 1)});
    auto& bubble = *pen.GetBubbleNode()->GroupAdd(nullptr)->AddPrefab<AnimalBubble>(BubbleType::Animal);
    bubble.Init(&pen);
    SceneObject& icon = *bubble.GetObject().FindChild("visitor/body/icon");
    // Waits for the bubble to vanish before it waits for the next one, or else the visit still on
    // show would be taken for the new one. Then both the place and the picture must fit the
    // animal.
    auto visits = [&](EntityAnimal* animal, Sprite* sprite) {
        return RunUntil([&] { return !bubble.BubbleVisible(); }) &&
               RunUntil([&] { return bubble.BubbleVisible(); }, 13) &&
               SamePosition(icon.Parent()->Position(), animal->GetBubbleNode()->GetObject().Position()) &&
               icon.GetComponent<SpriteRenderer>()->GetSprite() == sprite;
    };

    EXPECT_TRUE(visits(hungry, Good("rye")->icon));
    EXPECT_TRUE(visits(ready, ready->Jobs()->Settings().CollectorImage()));
    // Collects while the bubble is still over the animal. The icon must shrink away at once
    // instead of staying for the rest of its visit.
    RunFor(0.5);
    Collect(ready);
    RunFor(0.5);
    EXPECT_NEAR(icon.Parent()->LocalScale().x, 0, 0.001);

    // Raises the level of this goat's recipe out of reach, so the bubble passes it by and calls on
    // the one just emptied, which is hungry now.
    hungry->Jobs()->RecipeList[0]->Level = 5;
    EXPECT_TRUE(visits(ready, Good("rye")->icon));
}

TEST_F(Yard, MaySleepWhileNoAnimalIsFedOrReady) {
    EntityKind("fold", R"({ "behaviour": { "is": "EntityYard", "unitType": "goat", "minUnits": 1, "maxUnits": 1 },
        "prefab": { "parts": ["MapObject", { "is": "YardViewController", "useBubble": true }] },
        "components": { "MAP": { "Size": [4, 1, 4] } } })");
    Start();
    auto& fold = Create<EntityYard>("fold");
    // Looks for a bubble below the yard's node after a second, which gives the view time to put
    // one up or take it down.
    auto sleeps = [&] {
        RunFor(1);
        return fold.GetBubbleNode()->GetObject().GetComponentBelow<Bubble>() != nullptr;
    };
    EXPECT_TRUE(sleeps());
    Feed(fold.Units()[0]);
    EXPECT_FALSE(sleeps());
    Pass(100);
    EXPECT_FALSE(sleeps());
    Collect(fold.Units()[0]);
    EXPECT_TRUE(sleeps());
}

TEST_F(Yard, WithoutAKindOfAnimalItSaysSoAndStaysEmpty) {
    Pen("lot", R"("minUnits": 2, "maxUnits": 2)");
    Start();
    EXPECT_TRUE(Create<EntityYard>("lot").Units().empty());
    EXPECT_TRUE(TookOneError("EntityYard don't specify a Unit Type"));
}

TEST_F(Yard, TheNextJobAfterAnAnimalIsInTheSameYard) {
    Start();
    // The other pen is built first and has a fed goat too, so a search that simply took the first
    // match would end up there.
    auto &other = Create<EntityYard>("pen", Far), &pen = Create<EntityYard>("pen");
    Feed(other.Units()[0]);
    Feed(pen.Units()[1]);
    EXPECT_EQ(ComponentJobQueueDataHelper::GetNextByCategory(*pen.Units()[0], true, ItemId("loaf")), pen.Units()[1]);
}

}
