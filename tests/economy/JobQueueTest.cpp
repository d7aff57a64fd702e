/*
 * Checks a production queue from the first job to the claimed product: waiting places, timing,
 * speed-ups, bonus offers, claiming and the saved form. Jobs run one after another, and a finished
 * one leaves a product that stays on the entity until it is claimed, replaced or cleared. A
 * listener turns the queue's events into letters, so that one short string proves which events
 * came and in what order. Tests that restart or reload fetch the oven again, since the earlier
 * reference belongs to the old entity.
 */
#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "support/EntityTest.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Queue = ComponentJobQueueData;

namespace {

// Writes down what a queue tells, the global twins with a star.
class Listener : public Object {
public:
    explicit Listener(Queue& queue) {
        Listen<'e'>(queue.OnProduceEnqueue, Queue::OnGlobalProduceEnqueue);
        Listen<'b'>(queue.OnProduceBegin, Queue::OnGlobalProduceBegin);
        Listen<'f'>(queue.OnProduceFinish, Queue::OnGlobalProduceFinish);
        Listen<'d'>(queue.OnDropUpdate, Queue::OnGlobalDropUpdate);
        Listen<'c'>(queue.OnDropClaimed, Queue::OnGlobalDropClaimed);
        Listen<'a'>(queue.OnDropsClaimed, Queue::OnGlobalDropsClaimed);
        queue.OnProduceUpdate.Add<&Listener::Hear<'u'>>(this);
        queue.OnQueueUpdate.Add<&Listener::Hear<'q'>>(this);
        queue.OnBonusEnd.Add<&Listener::Hear<'x'>>(this);
        ItemStorage::OnUpgradeRequested.Add<&Listener::HearStorage>(this);
    }

    // Enqueue, Begin, Update, Finish, Drop update, Claimed, All claimed, Queue update; x is the bonus's end.
    std::string Take() { return std::exchange(heard, ""); }
    // Called after each letter is written, also for the star of a global event, so a test can act
    // on the queue in the middle of its own notifications.
    std::function<void(char)> interfere;

private:
    // The entity's own event is heard before its global twin, so an undisturbed pair reads as a
    // letter and then a star.
    template <char Letter> void Listen(auto& own, auto& global) {
        own.template Add<&Listener::Hear<Letter>>(this);
        global.template Add<&Listener::Hear<'*'>>(this);
    }
    template <char Letter> void Hear() {
        heard += Letter;
        if (interfere) interfere(Letter);
    }
    void HearStorage(ItemStorage& storage) { heard += Format("({0})", storage.StorageName()); }

    std::string heard;
};

class JobQueue : public EntityTest {
protected:
    // The member text goes into the JOB component, so a test can vary the places and the bonus
    // while recipes and prices stay the same. The price of a speed-up is a tenth of the seconds
    // left.
    Queue& Start(std::string_view members = R"("queueSlotsBasic": 2, "queueSlotsMax": 4)") {
        wheat = ItemKind("wheat", "crops");
        bread = ItemKind("bread", "goods", R"("ExpOnUse": 0.5)");
        cake = ItemKind("cake");
        EntityKind("oven", Format(R"({ "prefab": {}, "components": { "JOB": { {0}, "RecipeList": [
            { "Item": { "bread": 3 }, "Components": { "wheat": 2, "cake": 1 }, "Time": 60 },
            { "Item": "cake", "Time": 100 } ] } } })",
                                  members));
        StartPlayer(
            R"({ "use": "services/Pricing", "set": { "GamePricing.TimeToGems": [ { "Expression": "V / 10" } ] } })");
        Create("oven");
        return Oven();
    }
    static Queue& Oven() { return *Find("oven").GetData<Queue>(); }

    // Seconds from now until each job ends, the running one first. A waiting job's end includes
    // the time of all those before it.
    static std::vector<int64_t> Ends() {
        std::vector<int64_t> ends;
        for (EntityJob* job : Oven().GetJobs()) ends.push_back(job->endingTime - Clocks::Time());
        return ends;
    }
    static std::vector<std::string> Products() {
        std::vector<std::string> products;
        for (EntityDrop* product : Oven().GetDrop())
            products.push_back(Format("{0} {1}", product->Count, Item(*product).Name()));
        return products;
    }
    static JsonValue Saved() {
        for (const auto& [key, records] : SavedSection("en"))
            for (const JsonValue& record : records.AsArray())
                if (record["sId"].As<int>() == Kind("oven").id) return record["cm"]["JOB"];
        throw std::runtime_error("The oven was not saved");
    }
    // Takes the section as the game saves it and swaps the component data in every object record
    // for the given text, so the tests can load states that the game itself would not write.
    // Whatever other component data a record had is lost.
    static void LoadSaved(std::string_view json) {
        JsonObject section = SavedSection("en");
        for (const auto& [key, records] : section)
            for (const JsonValue& record : records.AsArray())
                if (record.IsObject()) record.AsObject().Set("cm", JsonObject{{"JOB", JsonObject::FromJson(json)}});
        LoadEntities(section.ToJson());
    }

    int wheat = 0, bread = 0, cake = 0;
};

}

TEST_F(JobQueue, JobsFollowEachOtherUntilTheQueueIsFull) {
    Queue& queue = Start();
    Listener listener(queue);
    queue.AddJob(*queue.GetRecipe(bread));
    EXPECT_EQ(listener.Take(), "e*b*");
    // The count of 7 changes the product but not the time, which stays at the recipe's 60 seconds.
    queue.AddJob(Item(bread, 0).Data(), 7);
    Pass(30);
    queue.AddJob(Item(cake, 0).Data());
    // Two waiting places and the running job make three, so the fourth is refused without any
    // event.
    EXPECT_EQ(queue.AddJob(5, wheat, 1), nullptr);
    EXPECT_EQ(listener.Take(), "e*ue*");
    EXPECT_THAT(Ends(), ElementsAre(30, 90, 190));

    // 120 seconds after the start, two jobs of 60 have ended in a single step. Each begins where
    // the one before ended, and the update is told once, after both.
    Pass(90);
    EXPECT_EQ(listener.Take(), "f*d*b*f*d*b*u");
    EXPECT_EQ(queue.Entity()->CurrentEntityState(), EntityState::PRODUCE);
    Pass(100);
    Pass(1);
    EXPECT_EQ(listener.Take(), "f*d*");
    EXPECT_THAT(Products(), ElementsAre("3 bread", "7 bread", "1 cake"));
    EXPECT_EQ(queue.Entity()->CurrentEntityState(), EntityState::NONE);
}

TEST_F(JobQueue, ATimerMakesNothingAndBeginsAgainWithEachView) {
    Queue& queue = Start();
    Listener listener(queue);
    queue.AddJob(10);
    queue.AddJob(10);
    EXPECT_EQ(listener.Take(), "b*");
    // A new view has to hear of the running job again, hence the second begin although no job was
    // added.
    queue.Entity()->ViewObjectDestroy();
    queue.Entity()->ViewObjectCreate();
    EXPECT_EQ(listener.Take(), "b*");
    Pass(20);
    EXPECT_EQ(listener.Take(), "f*d*b*f*d*");
    EXPECT_FALSE(queue.GotDrop());
}

TEST_F(JobQueue, FindsRecipesByProductAndByFirstComponent) {
    Queue& queue = Start();
    // Bread is made of wheat and cake, but a recipe is found by the first component alone.
    EXPECT_EQ(queue.GetRecipeByComponent(wheat), queue.GetRecipe(bread));
    EXPECT_EQ(queue.GetRecipeByComponent(cake), nullptr);
    EXPECT_EQ(queue.AddJob(Item(wheat, 0).Data()), nullptr);
    EXPECT_TRUE(TookOneError(R"(Failed to add task: receipe for item "wheat" not found for entity oven)"));
    EXPECT_EQ(queue.Settings().CollectorImage(), &Sprite::Get("shared_basket"));
}

TEST_F(JobQueue, WithoutWaitingPlacesOnlyTheNewestProductIsKept) {
    // Without queueSlotsMax the three basic places count for nothing: a second job is refused
    // while one runs, and a new product replaces the unclaimed one.
    Queue& queue = Start(R"("queueSlotsBasic": 3)");
    queue.AddJob(1, bread, 1);
    EXPECT_EQ(queue.AddJob(1, bread, 1), nullptr);
    Pass(1);
    queue.AddJob(1, cake, 1);
    Pass(1);
    EXPECT_THAT(Products(), ElementsAre("1 cake"));
}

TEST_F(JobQueue, SubscribersMayRefillTheQueueOrDestroyItsEntity) {
    Queue& queue = Start();
    Listener listener(queue);
    queue.AddJob(10);
    // Both jobs are added while the drop event is still going out. The first begins at once, so
    // its "b*" lands between the "d" and that event's own star, which gives "f*db**u".
    listener.interfere = [&](char event) {
        if (event == 'd') queue.AddJob(10), queue.AddJob(10);
    };
    listener.Take();
    Pass(10);
    EXPECT_EQ(listener.Take(), "f*db**u");
    EXPECT_EQ(queue.Entity()->CurrentEntityState(), EntityState::PRODUCE);

    // Destroying the entity lets the finished job's events run to their end, but the second job,
    // also due within these 100 seconds, never begins.
    listener.interfere = [&](char event) {
        if (event == 'f') queue.Entity()->Destroy();
    };
    Pass(100);
    EXPECT_EQ(listener.Take(), "f*d*");
}

TEST_F(JobQueue, ClaimsPieceByPieceWithAtLeastOneExperienceEach) {
    Queue& queue = Start();
    queue.SetDrop({Item(bread, 2)});
    // The held reference outlives the product's place in the queue. Claiming it after it was
    // emptied has to fail rather than pay out a second time.
    Ref<EntityDrop> product = queue.GetDrop()[0];
    Listener listener(queue);
    // Bread gives 0.5 experience a piece, but a claim gives at least 1, so two single claims bring
    // 2. The ten claimed together below bring 10 * 0.5 = 5 and make 7.
    EXPECT_TRUE(queue.ClaimDrop({.one = true}));
    EXPECT_THAT(Products(), ElementsAre("1 bread"));
    EXPECT_TRUE(queue.ClaimDrop({.one = true}));
    EXPECT_FALSE(queue.ClaimDrop({.one = true}));
    EXPECT_FALSE(queue.ClaimDrop(product, {.byType = true, .display = DisplayType::Drop}));
    EXPECT_EQ(listener.Take(), "d*c*d*c*a*");
    EXPECT_EQ(Count("bread"), 2);
    EXPECT_EQ(Count("experience"), 2);

    queue.SetDrop({Item(bread, 10)});
    EXPECT_TRUE(queue.ClaimDrop(queue.GetDrop()[0], {.putOnStore = false, .display = DisplayType::Drop}));
    EXPECT_EQ(Count("bread"), 2) << "it was not to be stored";
    EXPECT_EQ(Count("experience"), 7);
}

TEST_F(JobQueue, ClaimsByTypeUntilTheStorageIsFull) {
    Queue& queue = Start();
    queue.SetDrop({Item(bread, 60), Item(wheat, 1), Item(bread, 30), Item(bread, 20)});
    Listener listener(queue);
    // The claim starts from the third product and also reaches the first: 30 + 60 = 90 fit into
    // 100. The last 20 do not, so the answer is false although two products were taken.
    EXPECT_FALSE(queue.ClaimDrop(queue.GetDrop()[2], {.byType = true, .display = DisplayType::Drop}));
    EXPECT_EQ(listener.Take(), "d*c*d*c*(barn)");
    EXPECT_THAT(Products(), ElementsAre("1 wheat", "20 bread"));
    EXPECT_EQ(Count("bread"), 90);
}

static void Forbid(Queue&, bool& allowed) { allowed = false; }
static void Allow(Queue&, bool& allowed) { allowed = true; }

TEST_F(JobQueue, TheLastSubscriberDecidesWhetherAClaimIsAllowed) {
    Queue& queue = Start();
    queue.SetDrop({Item(bread, 1)});
    queue.OnTryClaim.Add<&Forbid>();
    EXPECT_FALSE(queue.ClaimDrop({}));
    queue.OnTryClaim.Add<&Allow>();
    EXPECT_TRUE(queue.ClaimDrop({}));
}

TEST_F(JobQueue, ClaimsAllOrWhatFits) {
    Queue& queue = Start();
    // With onlyAll the sum is what counts: 60 + 41 = 101 bread against room for 100. Nothing is
    // taken, and the storage asks for an upgrade.
    queue.SetDrop({Item(bread, 60), Item(wheat, 5), Item(bread, 41)});
    Listener listener(queue);
    EXPECT_FALSE(queue.ClaimDropAll({.onlyAll = true, .display = DisplayType::Drop}));
    EXPECT_EQ(listener.Take(), "(barn)") << "each alone would fit";

    queue.SetDrop({Item(wheat, 5), Item(bread, 5), Item(cake, 101)});
    listener.Take();
    EXPECT_FALSE(queue.ClaimDropAll({.onlyAll = true, .display = DisplayType::Drop}));
    EXPECT_EQ(listener.Take(), "(barn)") << "what lies first would fit";

    // Without onlyAll the claim takes what fits and tells the drop update once at the end. Bread
    // is stored as 5 * 2.5 = 12.5, cut to 12, while experience ignores the factor: 12 pieces would
    // have given 6. The 101 cakes stay behind, so the next call finds nothing to take.
    Queue::CountFactors factors{{bread, 2.5}};
    EXPECT_TRUE(queue.ClaimDropAll({.factors = &factors, .display = DisplayType::Drop}));
    EXPECT_FALSE(queue.ClaimDropAll({.display = DisplayType::Drop}));
    EXPECT_EQ(listener.Take(), "c*c*d*");
    EXPECT_THAT((std::array{Count("wheat"), Count("bread"), Count("experience")}), ElementsAre(5, 12, 2));

    // NoCheck stores the 101 cakes despite the limit. The second claim and ClearDrop then meet an
    // empty queue and tell nothing.
    EXPECT_TRUE(queue.ClaimDropAll({.onlyAll = true, .display = DisplayType::Drop, .method = ProcessMethod::NoCheck}));
    EXPECT_FALSE(queue.ClaimDropAll({.onlyAll = true, .display = DisplayType::Drop, .method = ProcessMethod::NoCheck}));
    queue.ClearDrop();
    EXPECT_EQ(listener.Take(), "c*d*a*");
}

TEST_F(JobQueue, EveryOfferOfTheBonusIsWholeAndEndsWithItsWindow) {
    Queue& queue = Start(R"("queueSlotsMax": 1, "UseBonusTime": true, "BonusTime": 20, "Bonus": { "coins": 5 })");
    // The bonus of 5 coins is claimed in full in both rounds, so a claim must not use up the offer
    // of the next one.
    for (int round = 0; round < 2; ++round) {
        queue.AddJob(10);
        Pass(10);
        queue.ClaimDrop({});
    }
    EXPECT_EQ(Count("coins"), 10);

    queue.AddJob(10, cake, 1);
    Pass(10);
    Listener listener(queue);
    Pass(19);
    EXPECT_TRUE(queue.BonusActive());
    EXPECT_THAT(Products(), ElementsAre("1 cake", "5 coins"));
    // The window of 20 seconds closes here. The second step shows that its end is told once.
    Pass(1);
    Pass(1);
    EXPECT_EQ(listener.Take(), "x");
    EXPECT_THAT(Products(), ElementsAre("1 cake"));

    queue.ClearDrop();
    // A job without a product leaves the coins as the sole drop. The window still closes, but they
    // are not taken away.
    queue.AddJob(10);
    Pass(10);
    Pass(20);
    EXPECT_FALSE(queue.BonusActive());
    EXPECT_THAT(Products(), ElementsAre("5 coins")) << "alone, it stays";
}

TEST_F(JobQueue, SpeedUpsMoveTheWaitingJobsToo) {
    Queue& queue = Start();
    EXPECT_FALSE(queue.SpeedUp());
    EXPECT_FALSE(queue.SpeedUpSeconds(5));
    for (int seconds : {100, 60, 50}) queue.AddJob(seconds, cake, 1);
    // The running job has 100 seconds left and costs 10 gems, one more than is held. After 20
    // seconds are taken off it costs 8, which leaves 1.
    Give("gems", 9);
    EXPECT_FALSE(queue.SpeedUp());
    EXPECT_TRUE(queue.SpeedUpSeconds(20));
    EXPECT_THAT(Ends(), ElementsAre(80, 140, 190));
    EXPECT_TRUE(queue.SpeedUp());
    EXPECT_EQ(Count("gems"), 1);
    EXPECT_THAT(Ends(), ElementsAre(60, 110));
    // Time beyond the running job's 60 seconds is lost: the next job keeps its full 50.
    queue.SpeedUpSeconds(1000);
    EXPECT_THAT(Ends(), ElementsAre(50));

    queue.AddJob(10, cake, 1);
    // The clock moves without a step, so both jobs are overdue when the first is finished by hand.
    // The second then gets its whole 10 seconds instead of ending at once.
    Skip(500);
    queue.DoCurrentJob();
    EXPECT_THAT(Ends(), ElementsAre(10)) << "behind an overdue job the next one starts now";
}

TEST_F(JobQueue, AClockSetBackMakesNoJobLongerThanANewOne) {
    Queue& queue = Start();
    for (int seconds : {100, 60}) queue.AddJob(seconds, cake, 1);
    Skip(30);
    // With the clock a day back, the first end would lie more than 86'400 seconds ahead. It is
    // pulled in to the job's own length of 100, and the second moves along, still 60 behind.
    Skip(-86'400);
    EXPECT_TRUE(RunUntil([] { return Ends().front() <= 100; }, 2));
    EXPECT_EQ(Ends()[1] - Ends()[0], 60);
}

TEST_F(JobQueue, SellsOnlyTheNextWaitingPlaceAndNeverForNothing) {
    Queue& queue = Start();
    Listener listener(queue);
    // Place 2 is already owned and place 4 is not the next one, so both answer -1; place 3 costs
    // 10.
    EXPECT_THAT((std::array{queue.SlotPrice(2), queue.SlotPrice(3), queue.SlotPrice(4)}), ElementsAre(-1, 10, -1));
    Give("gems", 29);
    EXPECT_TRUE(queue.SlotPurchase());
    EXPECT_FALSE(queue.SlotPurchase());
    // A price of 0 refuses the sale instead of giving the place away, so the gems stay at 29 - 10
    // = 19.
    queue.Settings().SlotPrice = "0";
    EXPECT_FALSE(queue.SlotPurchase());
    EXPECT_EQ(listener.Take(), "q");
    EXPECT_EQ(Count("gems"), 19);

    // A lower count is ignored, so places once gained are kept. The fifth lies beyond the maximum
    // of 4.
    queue.SetSlotCount(4);
    queue.SetSlotCount(1);
    EXPECT_EQ(queue.GetQueueSlots(), 4);
    EXPECT_EQ(queue.SlotPrice(5), -1);
}

TEST_F(JobQueue, GoesOnWhileTheGameIsClosed) {
    Queue& queue = Start();
    EXPECT_TRUE(Saved().IsNull());
    int64_t now = Clocks::Time();
    queue.SetSlotCount(3);
    queue.SetDrop({Item(wheat, 2)});
    queue.AddJob(60, bread, 3);
    queue.AddJob(60);
    JsonValue saved = Saved();
    // The end is saved as a point in time, 60 + 60 seconds from now, which lets the queue go on
    // while the game is closed. A job without a product has the item number -1.
    EXPECT_EQ(saved["jb"].AsArray()[1].ToJson(), Format(R"({"i":-1,"t":{0},"l":60})", now + 120));
    EXPECT_EQ(saved["dr"].AsArray()[0]["c"].As<int>(), 2);
    EXPECT_EQ(saved["s"].As<int>(), 3);

    Restart();
    EXPECT_EQ(Oven().GetQueueSlots(), 3);
    // The new job joins behind the two restored ones: 120 + 60 = 180 seconds after the start.
    EXPECT_EQ(Oven().AddJob(60, cake, 1)->endingTime, now + 180);

    Restart(24 * 3600);
    Pass(1);
    EXPECT_THAT(Products(), ElementsAre("2 wheat", "3 bread", "1 cake"));
    EXPECT_EQ(Find("oven").CurrentEntityState(), EntityState::NONE);
}

TEST_F(JobQueue, ReadsOddSavedValuesLeniently) {
    Start();
    // The job has neither end nor count and yields one cake at the first step. Halves go to the
    // even side, 2.5 to 2 and 3.5 to 4; -4 becomes 1, the bare 7 is skipped, and 200 places are
    // held to the maximum of 4.
    LoadSaved(Format(R"({ "s": 200, "jb": [ { "i": {0} } ],
        "dr": [ { "i": {0}, "c": 2.5 }, { "i": {0}, "c": 3.5 }, { "i": {0}, "c": -4 }, 7 ] })",
                     cake));
    Pass(1);
    EXPECT_THAT(Products(), ElementsAre("2 cake", "4 cake", "1 cake", "1 cake"));
    EXPECT_EQ(Oven().GetQueueSlots(), 4);
}

TEST_F(JobQueue, ProductsOfKindsThatAreGoneAreKeptAsideAlsoWhenTheirJobEndsLater) {
    Start();
    // No item has the number 31999. Such products must neither show up nor block a claim of
    // everything, yet they must survive another save: the 4 from the drops, then the 2 from the
    // job that ends after loading.
    LoadSaved(Format(R"({ "jb": [ { "i": 31999, "c": 2 } ], "dr": [ { "i": 31999, "c": 4 }, { "i": {0} } ] })", cake));
    Pass(1);
    EXPECT_TRUE(Oven().ClaimDropAll({.onlyAll = true, .display = DisplayType::Drop}));
    EXPECT_THAT(Products(), IsEmpty());
    EXPECT_FALSE(Oven().GotJob());

    SaveAndReload();
    EXPECT_EQ(JsonObject({{"kept", Saved()["dr"]}}).ToJson(), R"({"kept":[{"i":31999,"c":4.0},{"i":31999,"c":2.0}]})");
}

TEST_F(JobQueue, NeitherItsStepNorItsPriceAllocates) {
    Queue& queue = Start();
    queue.AddJob(100, bread, 1);
    auto tick = [&] {
        queue.UpdateSecond(1);
        GamePricing::SpeedUpPrice(&queue);
    };
    // The first run is not counted, so anything set up once does not spoil the measurement.
    tick();
    EXPECT_EQ(AllocationsIn(tick), 0u);
}
