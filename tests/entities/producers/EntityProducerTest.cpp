/*
 * Checks workplaces that take components, work for a time and hold their products until collected:
 * the plain producer, the house and the business, and also the search for the next one at work.
 * Witness listens to static events and writes them down as short texts, so a test compares a whole
 * story in order. Open declares a kind, starts the game, creates the entity and empties that
 * story. The tests then start jobs, let time pass and collect, or put products straight into the
 * queue.
 */
#include "entities/producers/EntityProducer.h"

#include "ProducerTest.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueDataHelper.h"
#include "engine/draw/Sprite.h"
#include "state/items/ItemData.h"

using testing::ElementsAre;

namespace {

// Subscribes in its constructor, so it has to exist before the events a test wants to see. The
// order of its texts is part of what is tested.
class Witness : public Object {
public:
    Witness() {
        EntityProducer::OnStart.Add<&Witness::Started>(this);
        EntityProducer::OnReady.Add<&Witness::Ready>(this);
        EntityProducer::OnCollect.Add<&Witness::Collected>(this);
        EntityProducer::OnIdle.Add<&Witness::Idle>(this);
        EntityProducer::OnBonusEnd.Add<&Witness::BonusEnded>(this);
        PlayerItems::ItemUpdatedEventEndGlobal.Add<&Witness::Shown>(this);
        Payment::OnConfirmationRequested.Add<&Witness::Asked>(this);
    }
    // Hands over the story and leaves it empty, so each check covers what has happened since the
    // last one.
    std::vector<std::string> Take() { return std::exchange(story, {}); }
    void Paid() { story.push_back("paid"); }
    bool Yes() { return true; }
    bool No() { return false; }
    // Fills in an order for generator 7 alone; for another number the order stays as it came.
    void FillOrder(Player&, int generator, ExtraDrop::Order& order) {
        if (generator == 7) order = {{Item(Item::CoinID(), 3)}, {Item(Item::GemID(), 2)}};
    }

    Callback<> confirm;
    // Where each product was last shown from, keyed by item name.
    std::map<std::string, Ref<SceneObject>> sources;

private:
    void Started() { story.push_back("start"); }
    void Ready() { story.push_back("ready"); }
    void Collected() { story.push_back("collect"); }
    void Idle() { story.push_back("idle"); }
    void BonusEnded() { story.push_back("bonus ended"); }
    void Shown(Player&, int id, double count, SceneObject* source, DisplayType display, bool) {
        // Gains shown in another way than as a drop stay out of the story.
        if (display != DisplayType::Drop) return;
        story.push_back(Format("{0} {1}", count, Item(id, 0).Name()));
        sources[Item(id, 0).Name()] = source;
    }
    // Only the acceptance is kept: calling confirm plays the player who agrees to buy what is
    // missing. It stays empty as long as nothing is offered.
    void Asked(const ItemList&, Callback<> onAccept, Callback<>, const Item&) { confirm = onAccept; }

    std::vector<std::string> story;
};

class Producing : public ProducerTest {
protected:
    EntityProducer& Open(std::string_view behaviour, std::string_view queue = Baking, std::string_view view = "") {
        Producer("oven", behaviour, queue, view);
        Start();
        auto& oven = Create<EntityProducer>("oven");
        // Drops what creating the oven reported, so a story begins with the test's own actions.
        witness.Take();
        return oven;
    }

    Witness witness;
};

TEST_F(Producing, PaysWorksAndGivesItsProductFromTheBubblesAnchor) {
    auto& oven = Open(R"("EntityProducer")");
    oven.OnStartJob.Add<&Witness::Paid>(&witness);
    Give("rye", 3);
    EXPECT_FALSE(oven.TryCollect());
    EXPECT_TRUE(oven.StartJob(Good("loaf")));
    // A loaf takes 2 of the 3 rye.
    EXPECT_EQ(Count("rye"), 1);
    EXPECT_TRUE(oven.IsWorking() && !oven.IsIdle() && !oven.IsReady());
    EXPECT_FALSE(oven.CanStart(QueueOf(oven).GetRecipe(Good("loaf"))));

    Pass(100);
    EXPECT_TRUE(oven.IsReady() && !oven.IsIdle() && !oven.IsWorking());
    EXPECT_TRUE(oven.TryCollect());
    EXPECT_EQ(Count("loaf"), 1);
    EXPECT_TRUE(oven.IsIdle());
    // The static start event comes before the oven's own OnStartJob, and the product is shown
    // before the collection is reported.
    EXPECT_THAT(witness.Take(), ElementsAre("start", "paid", "ready", "1 loaf", "collect", "idle"));
    EXPECT_EQ(witness.sources["loaf"], &oven.GetBubbleNode()->GetObject());
}

TEST_F(Producing, TellsOfWorkThatEndedWhileTheGameWasClosed) {
    Open(R"("EntityProducer")").StartJob(Good("tart"));
    Restart(500);
    Pass(1);
    EXPECT_EQ(witness.Take().back(), "ready");
    SaveAndReload();
    // The product is still waiting, so loading reports it anew, but only once.
    EXPECT_THAT(witness.Take(), ElementsAre("ready"));
    EXPECT_TRUE(Find<EntityProducer>("oven").TryCollect());
}

TEST_F(Producing, NamesWhatItCannotStart) {
    auto& oven = Open(R"("EntityProducer")");
    EXPECT_FALSE(oven.StartJob(Good("nail")));
    EXPECT_TRUE(TookOneError("Recipe is null for oven"));
    // The cast selects the overload that takes an ItemData, here with a null one.
    EXPECT_FALSE(oven.StartJob(static_cast<ItemData*>(nullptr)));
    EXPECT_TRUE(TookOneError("Item does not exists"));
}

TEST_F(Producing, ABoughtShortageStartsTheJobLater) {
    auto& oven = Open(R"("EntityProducer")");
    Give("gems", 50);
    // False means not started yet: a purchase has been offered. Confirming it adds the missing rye
    // and starts the job, which uses the rye up at once.
    EXPECT_FALSE(oven.StartJob(Good("loaf")));
    EXPECT_FALSE(oven.IsWorking());
    witness.confirm();
    EXPECT_EQ(QueueOf(oven).Timer(), 100);
    EXPECT_EQ(Count("rye"), 0);
}

TEST_F(Producing, AFriendsShortageIsNotOfferedToThePlayer) {
    Open(R"("EntityProducer")");
    Me().Save();
    // The player's own saved profile serves as the friend's, so the oven is there but belongs to
    // somebody else.
    VisitFriend(Player::GetLastLoadedProfile());
    auto& friends = Find<EntityProducer>("oven");
    ASSERT_TRUE(friends.Jobs() && !Player::IsCurrent(friends.GetPlayer()));
    EXPECT_FALSE(friends.StartJob(Good("loaf")));
    EXPECT_FALSE(witness.confirm);
}

TEST_F(Producing, TellsWhenItsBonusIsOver) {
    auto& oven = Open(R"("EntityProducer")", Format(R"({0}, "UseBonusTime": true, "BonusTime": 20)", Baking));
    oven.StartJob(Good("tart"));
    // The first Pass ends the job and the second ends the bonus of 20 that follows it, so the two
    // reports come apart.
    Pass(100);
    Pass(20);
    EXPECT_THAT(witness.Take(), ElementsAre("start", "ready", "bonus ended"));
}

TEST_F(Producing, AFullQueueNeverCostsTheComponents) {
    auto& oven = Open(R"("EntityProducer")");
    Give("gems", 50);
    Give("rye", 1);
    oven.StartJob(Good("loaf"));
    for (int jobs = 0; jobs < 3; ++jobs) ASSERT_TRUE(oven.StartJob(Good("tart")));
    // The queue has filled up while the offer was open. The missing rye is still bought, 1 + 1 =
    // 2, but the job finds no place and must not take it.
    witness.confirm();
    EXPECT_EQ(Count("rye"), 2);

    EXPECT_FALSE(oven.StartJob(Good("loaf")));
    EXPECT_EQ(Count("rye"), 2);
    EXPECT_EQ(QueueOf(oven).GetJobs().size(), 3);
}

TEST_F(Producing, OneProductIsCollectedWithItsKindUnlessEverybodyObjects) {
    auto& oven = Open(R"("EntityProducer")");
    QueueOf(oven).SetDrop({Stack("loaf", 1), Stack("tart", 1), Stack("loaf", 2)});
    EXPECT_TRUE(oven.DropIsFull());
    // One handler that objects blocks the collection; once a second one agrees, it goes through.
    EntityProducer::OnTryCollect.Add<&Witness::No>(&witness);
    EXPECT_FALSE(oven.TryCollect(oven.GetDrop()[2]));
    EntityProducer::OnTryCollect.Add<&Witness::Yes>(&witness);
    EXPECT_TRUE(oven.TryCollect(oven.GetDrop()[2]));
    // Asking for the third product takes the first as well, because both are loaves: 1 + 2 = 3.
    // The tart stays behind, and with one product left the drop is no longer full.
    EXPECT_EQ(Count("loaf"), 3);
    EXPECT_EQ(Count("tart"), 0);
    EXPECT_FALSE(oven.DropIsFull());
}

TEST_F(Producing, AStorageThatRunsFullStillShowsWhatItTook) {
    auto& oven = Open(R"({ "is": "EntityProducer", "Mode": "Item", "ExtraDropData": "nail" })");
    // Leaves room for one loaf of the two. That one is taken and shown, but the call returns
    // false, and neither the extra nail nor "collect" follows.
    Give("tart", 99);
    QueueOf(oven).SetDrop({Stack("loaf", 1), Stack("loaf", 1)});
    EXPECT_FALSE(oven.TryCollect(oven.GetDrop()[0]));
    EXPECT_TRUE(oven.IsReady());
    EXPECT_THAT(witness.Take(), ElementsAre("1 loaf"));
}

TEST_F(Producing, TheExtraDropComesOncePerCollectAndBeyondTheLimit) {
    // With Mode "Item" the data has to name an item, and an unknown number or name gives nothing.
    // Without it a number is passed to OnOrderRequested, which Witness answers for 7, and a string
    // names an order table.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {R"("Mode": "Item")", {}},
        {R"("Mode": "Item", "ExtraDropData": "nail")", {"1 nail"}},
        {R"("Mode": "Item", "ExtraDropData": "nail", "ExtraDropChance": 0)", {}},
        {R"("Mode": "Item", "ExtraDropData": 12345)", {}},
        {R"("ExtraDropData": 7)", {"3 coins", "2 gems"}},
        {R"("ExtraDropData": 8)", {}},
        {R"("ExtraDropData": "gifts")", {"4 nail"}},
        {R"("ExtraDropData": "gifts", "Mode": "Item")", {}},
    };
    Data("tables/orders/gifts.json", R"({ "id": 9, "PremadeQuests": [ { "ID": 0, "Tasks": [ { "nail": 4 } ] } ] })");
    // Kinds have to be declared before Start, so each case gets one of its own in advance.
    for (size_t i = 0; i < std::size(cases); ++i)
        Producer(Format("oven{0}", i), Format(R"({ "is": "EntityProducer", {0} })", cases[i].first), Baking);
    Start();
    ExtraDrop::OnOrderRequested.Add<&Witness::FillOrder>(&witness);
    Give("tart", 100);

    for (size_t i = 0; i < std::size(cases); ++i) {
        auto& oven = Create<EntityProducer>(Format("oven{0}", i));
        // Two products wait, yet the extra drop may come only once, after both of them and before
        // "collect".
        QueueOf(oven).SetDrop({Stack("rye", 1), Stack("oats", 1)});
        witness.Take();
        oven.TryCollect();
        std::vector<std::string> expected = cases[i].second;
        expected.insert(expected.begin(), {"1 rye", "1 oats"});
        expected.insert(expected.end(), {"collect", "idle"});
        EXPECT_EQ(witness.Take(), expected) << cases[i].first;
    }
}

TEST_F(Producing, AHouseAlwaysHasItsFirstRecipeUnderWay) {
    auto* house = &Open(R"("EntityHouse")", R"("RecipeList": [{ "Item": { "coins": 5 }, "Time": 100 }])");
    Pass(40);
    SaveAndReload();
    house = &Find<EntityProducer>("oven");
    // 100 - 40 = 60: a reload continues the running job and does not begin it again.
    EXPECT_NEAR(QueueOf(*house).Timer(), 60, 1);

    Pass(60);
    SaveAndReload();
    house = &Find<EntityProducer>("oven");
    // An uncollected product keeps the next round from starting. TryCollect then hands over the 5
    // coins and sets a full 100 going.
    EXPECT_FALSE(house->IsWorking());
    EXPECT_TRUE(house->TryCollect());
    EXPECT_EQ(Count("coins"), 5);
    EXPECT_EQ(QueueOf(*house).Timer(), 100);

    // A house saved with no job at all has to start one when it loads.
    QueueOf(*house).ClearJobs();
    SaveAndReload();
    EXPECT_TRUE(Find<EntityProducer>("oven").IsWorking());
}

TEST_F(Producing, ABusinessTakesJobsWhileItHasAPlaceAndIsNeverFull) {
    auto& shop = Open(R"("EntityBusiness")");
    shop.StartJob(Good("tart"));
    // Idle here means that another job can be taken: the first leaves a place free, the second
    // fills the shop.
    EXPECT_TRUE(shop.IsIdle());
    shop.StartJob(Good("tart"));
    EXPECT_FALSE(shop.IsIdle());
    Pass(200);
    EXPECT_TRUE(shop.IsIdle() && !shop.DropIsFull());
}

TEST_F(Producing, ABusinessShowsItsGainsLaterOutOfTheirOwnIcons) {
    auto& shop = Open(R"("EntityBusiness")");
    BubbleGroup* group = shop.GetBubbleNode()->GroupAdd("own", 9);
    // Rye is not among the products; its icon stands first so that simply taking the group's first
    // icon would fail.
    ExBubbleIcon::Icon(group, Good("rye")->icon);
    Ref<BubbleIcon> loafIcon = ExBubbleIcon::Icon(group, Good("loaf")->icon);
    QueueOf(shop).SetDrop({Stack("loaf", 1), Stack("nail", 1)});
    shop.TryCollect();
    // Collecting is reported at once, but the gains are shown only later, between 0.3 and 0.5. The
    // nail has no icon in the group, so it comes out of the bubble node.
    RunFor(0.3);
    EXPECT_THAT(witness.Take(), ElementsAre("collect", "idle"));
    RunFor(0.2);
    EXPECT_EQ(witness.sources["loaf"], &loafIcon->GetObject());
    EXPECT_EQ(witness.sources["nail"], &shop.GetBubbleNode()->GetObject());

    QueueOf(shop).SetDrop({Stack("tart", 1)});
    shop.TryCollect();
    // The shop is gone before the gain is due, so the delayed showing must not depend on it.
    shop.Destroy();
    RunFor(0.5);
    EXPECT_EQ(witness.Take().back(), "1 tart");
}

TEST_F(Producing, ItsViewSleepsWhenIdleAndMovesWhileItWorks) {
    auto& oven = Open(R"("EntityProducer")", Baking, R"("use": "village/Producer")");
    // Gives "sleeps", "works", or an empty string while a product waits. The wait comes first so
    // that the view can follow the change.
    auto look = [&] {
        RunFor(0.6);
        bool sleeps = oven.GetBubbleNode()->GroupFind(BubbleType::Zzz)->GetBubble<Bubble>()->IsActiveAndEnabled();
        return Format("{0}{1}", sleeps ? "sleeps" : "", AnimatorOf(oven).GetBool("on") ? "works" : "");
    };
    EXPECT_EQ(look(), "sleeps");
    oven.StartJob(Good("tart"));
    EXPECT_EQ(look(), "works");
    Pass(100);
    EXPECT_EQ(look(), "");
    oven.TryCollect();
    EXPECT_EQ(look(), "sleeps");
}

TEST_F(Producing, ItsSleepDoesNotCoverTheProductsOfAViewThatAppearsAtWork) {
    auto& oven = Open(R"("EntityProducer")", Baking, R"("use": "village/Producer")");
    oven.StartJob(Good("tart"));
    // The oven now works and has a loaf waiting, and the reload makes its view appear in that
    // state. One icon may show, the loaf's.
    QueueOf(oven).SetDrop({Stack("loaf", 1)});
    SaveAndReload();
    auto shown = Bubbles::GetBubbles<BubbleIcon>(Find("oven").GetBubbleNode());
    ASSERT_EQ(shown.size(), 1);
    EXPECT_EQ(Good("loaf")->icon, shown[0]->GetSprite());
}

using NextJob = ProducerTest;
using ComponentJobQueueDataHelper::GetNextByCategory;

TEST_F(NextJob, GoesRoundTheRunningProductsOfTheSameCategoryAndTag) {
    int bun = ItemKind("bun", "goods", R"("TagMask": "Product")"), loaf = ItemId("loaf"), tart = ItemId("tart");
    // Puts the oven and the forge into one category, while the stall lies outside it.
    Data("tables/entities/ovens/_folder.json", "{}");
    Producer("ovens/oven", R"("EntityProducer")", Baking);
    Producer("ovens/forge", R"("EntityProducer")", R"("RecipeList": [{ "Item": "nail" }])");
    Producer("stall", R"("EntityProducer")", Baking);
    Start();
    // Adds the job to the queue directly, because the bun is in none of the recipe lists.
    auto working = [&](std::string_view kind, int product) {
        EntityBase& entity = Create(kind);
        QueueOf(entity).AddJob(100, product, 1);
        return &entity;
    };
    EntityBase* asking = working("oven", bun);
    working("stall", bun);
    working("forge", bun);
    Create("oven");
    // No candidate is left: the stall has another category, the forge's only recipe is the nail,
    // the second oven has no work, and the asking oven is not its own answer.
    EXPECT_EQ(GetNextByCategory(*asking, true, bun), nullptr);

    EntityBase* tarts = working("oven", tart);
    // No oven is making a loaf yet, so the search goes on to the tart.
    EXPECT_EQ(GetNextByCategory(*asking, true, loaf), tarts);
    EntityBase* loaves = working("oven", loaf);
    working("oven", loaf);
    EXPECT_EQ(GetNextByCategory(*asking, true, tart), tarts);
    // Of the two ovens with a loaf, the one created earlier is returned.
    EXPECT_EQ(GetNextByCategory(*asking, true, bun), loaves);
    EXPECT_EQ(GetNextByCategory(*asking, true, 12345), nullptr);
}

TEST_F(NextJob, AfterASiteComesAnotherSiteAtWork) {
    Producer("site", R"("EntityBuilder")", "");
    Start();
    EntityBase &asking = Create("site"), &done = Create("site"), &busy = Create("site");
    // The site called done gets no job. With true it is passed over, though it was created before
    // busy; with false it is the answer.
    for (EntityBase* site : {&asking, &busy}) QueueOf(*site).MakeJob(100, Item::NoKind, 0);
    EXPECT_EQ(GetNextByCategory(asking, true, Item::NoKind), &busy);
    EXPECT_EQ(GetNextByCategory(asking, false, Item::NoKind), &done);
}

}
