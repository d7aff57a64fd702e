/*
 * Works a production building through its window: dropping recipes into the queue, collecting,
 * buying places, speeding up with gems or a video, and saving time with a booster. OpenBakery
 * starts the game, places the bakery and opens its window, so it comes first wherever the bakery
 * pointer is used. DropBread queues a job by dragging, while AddJob puts one in directly and needs
 * no wheat. Places reads the window's view of the queue, and JobsOf the building's own.
 */
#include "economy/boosters/VIP.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "support/TestVideos.h"
#include "windows/RecipeWindowTest.h"
#include "windows/recipes/TaskPanel.h"

namespace {

int bankRequests = 0;
void CountBankRequest() { ++bankRequests; }
void MakeFree(double& price) { price = 0; }

class FactoryWindow : public RecipeWindowTest {
protected:
    void OpenBakery() {
        Start();
        bakery = &Place("bakery", 0.5, 0.5);
        Payment::OnBankWindowRequested.Add<&CountBankRequest>();
        TapOn(*bakery);
    }
    // Beside the building, which makes no difference.
    static void DropBread(float distance = 400) {
        DragWidget("Factory/tiles/icon", Vector2(distance, 0));
        RunFor(0.1);
    }
    // Names a place by its active face; one without an active face adds nothing. The running job
    // is not in this list, so two jobs show as a single product.
    static Names Places() {
        Names places;
        for (GUIItem& place : WidgetAt<GUIList>("Factory/places"))
            for (const char* face : {"product", "empty", "buy"})
                if (place.GetObject().FindChild(face)->IsActive()) places.push_back(face);
        return places;
    }

    EntityProducer* bakery = nullptr;
};

TEST_F(FactoryWindow, DroppedRecipesFillTheQueueAndATapCollects) {
    OpenBakery();
    Give("wheat", 10);
    EXPECT_EQ(TextOf("Factory/title"), "Bakery");
    EXPECT_TRUE(Shown("Factory/idle") && !Shown("Factory/speedUp"));
    DropBread(50);
    EXPECT_EQ(JobsOf(*bakery), 0);

    DropBread();
    EXPECT_EQ(Places(), (Names{"empty", "buy"}));
    DropBread();
    DropBread();
    EXPECT_EQ(Places(), (Names{"product", "buy"}));
    // Bread takes 3 wheat, so 10 less two loaves leaves 4: the third drop met a full queue and
    // cost nothing.
    EXPECT_EQ(Count("wheat"), 4);
    EXPECT_EQ(TextOf("Factory/components/label"), "4/3");

    // Five seconds past the first loaf the second one is running and its place is free again. The
    // tap further down collects the finished loaf and leaves no window open.
    Pass(bakery->Jobs()->Timer() + 5);
    EXPECT_EQ(Places(), (Names{"empty", "buy"}));
    Pass(10);
    EXPECT_EQ(TextOf("Factory/timer"), Format("{0}s", bakery->Jobs()->Timer()));
    WorldTouches::Tap(bakery->Position());
    EXPECT_FALSE(Window());
    EXPECT_EQ(Count("bread"), 1);
}

TEST_F(FactoryWindow, TheTileOfWhatAnotherRecipeTakesFollows) {
    Start();
    Me().SetLevel(10);
    EntityProducer& mill = Place("sugar_mill");
    Give("sugar", 5), Give("strawberry", 1);
    TapOn(mill);
    Drop("lollipop", {&mill});
    EXPECT_EQ(JobsOf(mill), 1);
    // The lollipop took 2 of the 5 sugar, and the tile has to show the 3 that are left.
    EXPECT_EQ(Window()->RecipeItems().Tiles().front()->Text->GetText(), "3");
}

TEST_F(FactoryWindow, ABusinessShowsWhatItPaysAndNotTheWallet) {
    Start();
    Give("coins", 250);
    TapOn(Place("farm_stand"));
    EXPECT_EQ(TextOf("Factory/tiles/count/label"), "+12");
}

TEST_F(FactoryWindow, AShortageIsOfferedForGems) {
    OpenBakery();
    EXPECT_EQ(TextOf("Factory/prompt"), "Missing: Wheat");
    Give("gems", 10);
    DropBread();
    // A change of the screen's size must not bring back what the offer hides.
    for (Vector2Int size : {Screen::Size(), Vector2Int(900, 1600)}) {
        Screen::SetSize(size);
        TestInterface::Settle();
        EXPECT_FALSE(FindWidget("Factory/prompt") || FindWidget("Factory/places")) << "the offer stands alone";
    }
    TapWidget("Dialog/Button");
    TestInterface::Settle();
    EXPECT_EQ(JobsOf(*bakery), 1);
    EXPECT_TRUE(Shown("Factory/speedUp"));
}

TEST_F(FactoryWindow, PlacesAreSoldUpToTheMostAndKept) {
    OpenBakery();
    TapWidget("Factory/places/buy");
    EXPECT_EQ(bankRequests, 1);

    // Exactly the sum of the four prices, 6 + 9 + 12 + 15; the tap before it found no gems and led
    // to the bank.
    Give("gems", 42);
    for (const char* price : {"6", "9", "12", "15"}) {
        TestInterface::Settle();
        EXPECT_EQ(TextOf("Factory/places/price"), price);
        TapWidget("Factory/places/buy");
    }
    EXPECT_EQ(Places(), Names(5, "empty"));
    EXPECT_EQ(Count("gems"), 0);
    SaveAndReload();
    // The five places in the list and the one for the running job make 6.
    EXPECT_EQ(Find<EntityProducer>("bakery").Jobs()->GetQueueSlots(), 6);
    EXPECT_FALSE(Window());
}

TEST_F(FactoryWindow, SpeedingUpCostsThePriceThatIsShown) {
    OpenBakery();
    bakery->Jobs()->AddJob(3600, ItemId("bread"), 2);
    bakery->Jobs()->AddJob(3600, ItemId("bread"), 1);
    EXPECT_EQ(TextOf("Factory/running/count"), "x2");
    RunFor(0.5);
    TapWidget("Factory/speedUp");
    EXPECT_EQ(bankRequests, 1);
    EXPECT_EQ(JobsOf(*bakery), 2);

    // The player gets just what the button shows, so a balance of 0 afterwards proves that this
    // very price was charged.
    Give("gems", std::stod(TextOf("Factory/speedUp/amount")));
    TapWidget("Factory/speedUp");
    EXPECT_EQ(JobsOf(*bakery), 1);
    EXPECT_EQ(Count("gems"), 0);
    EXPECT_FALSE(Shown("Factory/running/count"));

    GamePricing::TimePriceCalculate.AddOnce<&MakeFree>();
    EXPECT_EQ(TextOf("Factory/speedUp/amount"), "Free");
    EXPECT_FALSE(Shown("Factory/speedUp/icon"));
    RunFor(0.5);
    TapWidget("Factory/speedUp");
    EXPECT_EQ(JobsOf(*bakery), 0);
}

TEST_F(FactoryWindow, OnlyAWatchedVideoFinishesAJobAndOnlyTheOneThatRanWhenItBegan) {
    const auto videos = Make<TestVideos>(5);
    OpenBakery();
    for (int job = 0; job < 3; ++job) bakery->Jobs()->AddJob(3600, ItemId("bread"), 1);
    EXPECT_FALSE(Shown("Factory/video"));
    videos->Load();
    EXPECT_TRUE(Shown("Factory/video")) << "in an open window";
    Window()->Close();
    auto beginVideo = [&] {
        // Finished bread has to go first, since a tap on a building that holds some collects it
        // instead of opening the window.
        bakery->Jobs()->ClearDrop();
        TestInterface::Settle();
        TapOn(*bakery);
        TapWidget("Factory/video");
    };

    beginVideo();
    videos->End(false);
    EXPECT_EQ(JobsOf(*bakery), 3);
    EXPECT_FALSE(Window());
    EXPECT_TRUE(Shown("FloatingMessage/label"));

    beginVideo();
    Window()->Close();
    // Closing the window doesn't lose the reward: the current job is finished once the video ends.
    videos->End(true);
    EXPECT_EQ(JobsOf(*bakery), 2);

    beginVideo();
    // The job for which the video began is done before it ends. That takes 2 jobs down to 1, and
    // the video must not finish the next one in its stead.
    bakery->Jobs()->DoCurrentJob();
    videos->End(true);
    EXPECT_EQ(JobsOf(*bakery), 1);
}

TEST_F(FactoryWindow, APlainProducerThatIsFullOfProductsSaysSo) {
    // Defined before the bakery is placed, with a queue of one: a running job or its uncollected
    // loaf fills it, and there are no further places to show.
    EntityKind("factories/bakery", R"({ "behaviour": "EntityProducer", "prefab": "village/bakery", "components": {
        "MAP": { "Size": [3, 2, 3] }, "JOB": { "queueSlotsBasic": 1, "queueSlotsMax": 1,
        "RecipeList": [{ "Item": "bread", "Components": { "wheat": 1 }, "Time": 10 }] } } })");
    OpenBakery();
    Give("wheat", 2);
    DropBread();
    EXPECT_EQ(Places(), Names{});
    EXPECT_FALSE(WidgetAt<Text>("Factory/attention").IsEnabled());
    Pass(11);
    EXPECT_TRUE(WidgetAt<Text>("Factory/attention").IsEnabled());
    DropBread();
    // The refused drop keeps its wheat: 2 given less 1 for the first loaf.
    EXPECT_EQ(Count("wheat"), 1);
}

TEST_F(FactoryWindow, TheBoosterShowsAtEveryOpeningOnceItIsHeld) {
    Data("settings/VIP.json", R"({
        "Bonuses": [{ "is": "DecorBonusAbility", "name": "quick", "singleDecorPercent": 10, "maxPercent": 40 }],
        "Settings": [{ "BoosterType": "ReduceRecipeTime", "Bonuses": ["quick"] }] })");
    OpenBakery();
    VIP::BoosterAddLevel(BoosterType::ReduceRecipeTime);
    // A window that is already open doesn't pick the booster up; it takes a new opening.
    EXPECT_FALSE(Shown("Factory/quickRecipes/box"));
    TapWidget("Factory/close");
    TestInterface::Settle();

    // Ten percent of 200 seconds is 20, so the tile shows the remaining 180 as 3m and the started
    // job reports 20 seconds saved.
    bakery->Jobs()->GetRecipe(ItemId("bread"))->Time = 200;
    TapOn(*bakery);
    EXPECT_EQ(TextOf("Factory/quickRecipes/value"), "-10%");
    EXPECT_EQ(TextOf("Factory/tiles/time"), "3m") << "what it will take";
    Give("wheat", 3);
    bakery->StartJob(Stack("bread", 1).Data());
    EXPECT_EQ(TextOf("Factory/saving"), "-20s");
}

}
