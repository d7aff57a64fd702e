/*
 * Checks sowing, growth and the views that draw a crop. Plough declares a patch with two recipes
 * and a view of the caller's choice, starts the game and creates the field. A job takes the field
 * from empty through growing to ready, and collecting empties it again. Look turns the animator's
 * parameters into one string, so a test compares the whole state at once. Some view changes need a
 * frame, so Frames stands between such a change and its check.
 */
#include "entities/producers/EntityFarm.h"

#include "ProducerTest.h"
#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "engine/draw/SpriteRenderer.h"
#include "entities/producers/JobStages.h"

namespace {

class Field : public ProducerTest {
protected:
    // Both recipes cost one rye, so oats are not sown from their own harvest. Another kind has to
    // be declared before this call, because it starts the game.
    EntityFarm& Plough(std::string_view view = "") {
        Data("settings/VIP.json", R"({ "Settings": [{ "BoosterType": "FreeSeeds" }] })");
        Data("animators/Crop.json", R"({ "states": { "any": null }, "parameters": {
            "empty": false, "grow": false, "ready": false, "get": false, "dead": false, "stage": 0, "drop": 0 } })");
        Producer("patch", R"("EntityFarm")", R"("RecipeList": [
            { "Item": { "rye": 2 }, "Components": { "rye": 1 }, "Time": 100 },
            { "Item": { "oats": 2 }, "Components": { "rye": 1 }, "Time": 100 } ])",
                 view);
        Start();
        return Create<EntityFarm>("patch");
    }

    // The states that are set, then "stage" and "drop".
    static std::string Look(const EntityFarm& field) {
        std::string look;
        Animator& crop = AnimatorOf(field);
        for (std::string state : {"empty", "grow", "ready", "get", "dead"})
            if (crop.GetBool(state)) look += state + " ";
        return look + Format("{0} {1}", crop.GetInteger("stage"), crop.GetInteger("drop"));
    }
};

TEST_F(Field, ASeedIsFreeOnlyWhileThereIsNoneInStoreOrOnAField) {
    EntityFarm &field = Plough(), &other = Create<EntityFarm>("patch", {4, 0, 0});
    ItemCraftData *rye = QueueOf(other).GetRecipe(Good("rye")), *oats = QueueOf(other).GetRecipe(Good("oats"));
    // With no rye in store or on a field, its seed is free. Oats cost rye rather than oats, so
    // they get no such help.
    EXPECT_TRUE(other.CanStart(rye));
    EXPECT_FALSE(other.CanStart(oats)) << "it is not sown from itself";

    EXPECT_TRUE(field.StartJob(Good("rye")));
    EXPECT_FALSE(other.CanStart(rye));
    Pass(100);
    // A ripe crop that nobody has collected still counts as rye on a field.
    EXPECT_FALSE(other.CanStart(rye));

    field.TryCollect();
    // Two rye were collected and none grows: spending both would leave no seed, spending one would
    // not.
    EXPECT_TRUE(EntityFarm::IsLastSeed(Stack("rye", 2)));
    EXPECT_FALSE(EntityFarm::IsLastSeed(Stack("rye", 1)));
    EXPECT_TRUE(other.StartJob(rye));
    EXPECT_EQ(Count("rye"), 1);
    EXPECT_FALSE(EntityFarm::IsLastSeed(Stack("rye", 1))) << "some is growing";
}

TEST_F(Field, TheBoosterSowsForFree) {
    EntityFarm& field = Plough();
    VIP::BoosterAddLevel(BoosterType::FreeSeeds);
    // Nothing is in store, but with the booster that does not count as spent.
    EXPECT_FALSE(EntityFarm::IsAllSpent(Good("rye")));
    Give("rye", 1);
    EXPECT_TRUE(field.StartJob(Good("rye")));
    EXPECT_EQ(Count("rye"), 1);
}

TEST_F(Field, StagesFollowTheTimeLeftWhateverTheLength) {
    Plough();
    // Reached goes from 0 up to the number of stages, Frame only up to one less. With 1 of 100
    // left the progress is 0.99: 2 x 0.99 = 1.98 gives 2, and 4 x 0.99 = 3.96 gives 3. More time
    // left than the length counts as not begun, and a length of 0 or less as finished.
    const struct {
        int left, length, reachedOfTwo, frameOfFour;
    } cases[] = {{100, 100, 0, 0}, {50, 100, 1, 2}, {1, 100, 2, 3}, {0, 1, 2, 3},
                 {900, 100, 0, 0}, {50, 0, 2, 3},   {50, -1, 2, 3}};
    for (auto [left, length, reached, frame] : cases) {
        EntityJob job(Clocks::Time() + left, length);
        EXPECT_EQ(JobStages::Reached(job, 2), reached) << left << " of " << length;
        EXPECT_EQ(JobStages::Frame(job, 4), frame) << left << " of " << length;
    }
}

TEST_F(Field, ItsViewHasOneStateAtATime) {
    EntityFarm& field = Plough(R"("animator": { "controller": "Crop" }, "entityFarmView": { "Anim": "#" })");
    EXPECT_EQ(Look(field), "empty 0 0");
    field.StartJob(Good("rye"));
    EXPECT_EQ(Look(field), "grow 0 0");
    Pass(50);
    EXPECT_EQ(Look(field), "grow 1 0");
    Pass(50);
    // The stage stays where growth left it, and the drop of 2 is the two rye waiting.
    EXPECT_EQ(Look(field), "ready 1 2");

    QueueOf(field).ClaimDrop({.one = true});
    // "get" lasts until the next frame; as one rye is left, the view then goes back to "ready".
    EXPECT_EQ(Look(field), "get 1 1");
    Frames();
    EXPECT_EQ(Look(field), "ready 1 1");
    field.TryCollect();
    Frames();
    EXPECT_THAT(Look(field), testing::StartsWith("empty 1"));

    QueueOf(field).SetDrop({Stack("rye", 2)});
    // A broken field stays "dead" even when something is claimed from it, with no return to
    // "ready".
    field.StateChange(EntityState::BROKEN);
    QueueOf(field).ClaimDrop({.one = true});
    Frames();
    EXPECT_EQ(Look(field), "dead 1 1");
}

TEST_F(Field, TriggersAndNamesServeAsStatesToo) {
    // This animator has states but no parameters named after them, so the check below reads the
    // current state's name instead of calling Look. The kind is declared first because Plough
    // starts the game.
    Producer("named", R"("EntityFarm")", Baking, R"("entityFarmView": { "Anim": "#", "controlMode": "name" },
        "animator": { "controller": { "parameters": { "stage": 0, "drop": 0 }, "states": { "empty": null, "grow": null } } })");
    EntityFarm& field =
        Plough(R"("animator": { "controller": "Crop" }, "entityFarmView": { "Anim": "#", "controlMode": "trigger" })");
    field.StartJob(Good("rye"));
    EXPECT_EQ(Look(field), "grow 0 0");

    auto& named = Create<EntityFarm>("named", {4, 0, 0});
    named.StartJob(Good("tart"));
    EXPECT_TRUE(AnimatorOf(named).CurrentState().IsName("grow"));
}

TEST_F(Field, ACropGetsTheLastControllerThatNamesIt) {
    // Both entries name rye and only the second has a scale, so the scale of 2 tells which was
    // used.
    EntityFarm& field = Plough(R"("children": [{ "name": "crop", "animator": {} }],
        "entityFarmViewAnim": { "Anim": "#crop", "Animators": [
            { "Item": "rye", "Controller": "Crop" }, { "Item": "rye", "Controller": "Crop", "scale": 2 } ] })");
    field.StartJob(Good("rye"));
    EXPECT_EQ(Look(field), "grow 0 0");
    EXPECT_EQ(AnimatorOf(field).GetObject().LocalScale(), Vector3(2, 2, 1));

    QueueOf(field).ClearJobs();
    QueueOf(field).AddJob(Good("oats"));
    EXPECT_TRUE(TookOneError("No controller found for item oats"));
}

class FieldOfTemplates : public Field {
protected:
    // Hides the base method and passes it a view that loads a template per crop. "nowhere" has no
    // data, so that loading it fails.
    EntityFarm& Plough() {
        for (const char* crop : {"rye", "oats"})
            Data(Format("templates/{0}.json", crop), R"({ "animator": { "controller": "Crop" } })");
        return Field::Plough(R"("entityFarmViewPrefab": { "PrefabParent": "#", "PrefabLinks": [
            { "AssetRef": "rye", "ItemList": ["rye"] }, { "AssetRef": "oats", "ItemList": ["oats"] },
            { "AssetRef": "nowhere", "ItemList": ["nail"] } ] })");
    }
};

TEST_F(FieldOfTemplates, ShowsTheLatestCropInItsLatestState) {
    EntityFarm& field = Plough();
    // No frame runs between these calls, so the oats replace the rye before its template is shown,
    // and one animator must remain. The job ends without growing, which leaves stage 0.
    QueueOf(field).AddJob(Good("rye"));
    QueueOf(field).ClearJobs();
    QueueOf(field).AddJob(Good("oats"));
    QueueOf(field).DoCurrentJob();
    Frames();
    EXPECT_EQ(field.ViewGameObject()->GetComponentsBelow<Animator>().size(), 1);
    EXPECT_EQ(AnimatorOf(field).GetObject().Name(), "oats");
    EXPECT_EQ(Look(field), "ready 0 2");

    // A failed load must still clear away the crop shown before.
    QueueOf(field).AddJob(100, ItemId("nail"), 1);
    Frames();
    EXPECT_TRUE(TookOneError("Filed to load prefab at path: nowhere"));
    EXPECT_EQ(field.GetViewComponentInChildren<Animator>(), nullptr);
}

TEST_F(FieldOfTemplates, AViewThatHasGoneDropsWhatItWaitedFor) {
    EntityFarm& field = Plough();
    QueueOf(field).AddJob(Good("rye"));
    QueueOf(field).DoCurrentJob();
    field.TryCollect();
    // The view goes before a frame has run, so the template it asked for must not turn up among
    // the entities later.
    field.ViewObjectDestroy();
    Frames(2);
    EXPECT_EQ(Entities().GetObject().GetComponentBelow<Animator>(true), nullptr);
}

using VillageField = MapObjectTest;

// A crop without a template would grow unseen, and without an error.
TEST_F(VillageField, ShowsEachOfItsCropsFromTheSproutToTheHarvest) {
    StartOnMap();
    auto& field = Create<EntityFarm>("field");
    // Names are joined, so two stages shown at once give a string that matches neither. The wait
    // lets the view catch up first.
    auto shown = [&] {
        RunFor(0.5);
        std::string names;
        for (SpriteRenderer* picture : field.ViewGameObject()->GetComponentsBelow<SpriteRenderer>())
            if (picture->GetSprite()->Name().starts_with("crop_")) names += picture->GetObject().Name();
        return names;
    };
    for (ItemCraftData* recipe : field.Jobs()->RecipeList) {
        SCOPED_TRACE(recipe->Item.Name());
        ASSERT_TRUE(field.StartJob(recipe));
        for (const char* stage : {"sprouts", "young", "grown"}) {
            EXPECT_EQ(shown(), stage);
            // Three passes of a third use up the whole Time, so the look after the loop must find
            // the crop ripe.
            Pass(recipe->Time / 3.0);
        }
        EXPECT_EQ(shown(), "ripe");
        field.TryCollect();
        EXPECT_EQ(shown(), "");
    }
}

}
