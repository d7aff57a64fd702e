/*
 * Follows a pet through its cycle: food and strokes fill its needs, the last one filled starts a
 * timer, and when that is over a reward waits to be taken, after which the needs are reset or
 * kept. The fixture declares two cats that differ only in that reset and stocks their food. Most
 * tests call the pet directly and read its needs as numbers, while the last two look at what is
 * seen of it and play it by touch.
 */
#include "camera/bubbles/BubbleNode.h"
#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/anim/Animator.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "side_features/pet/EntityTamagochi.h"
#include "side_features/pet/UITamagochi.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeRow.h"

namespace {

using testing::ElementsAre;

// The events take their handlers as template arguments, so these are plain functions that count in
// globals. The fixture sets them back for each test.
int readyRewards = 0, bankRequests = 0;
void CountReady() { ++readyRewards; }
void CountBank() { ++bankRequests; }
Payment::Action buyMissing;
// Stands in for the window that asks the player: it keeps what accepting would do, so a test can
// accept later or see that nothing was offered.
void KeepOffer(const ItemList&, Payment::Action onAccept, Payment::Action, const Item&) { buyMissing = onAccept; }

// Cats eat bones, seven of which are enough, and want both soup and a rug, and two strokes.
class Pet : public MapObjectTest {
protected:
    Pet() {
        for (const char* good : {"bone", "soup", "rug", "mouse"}) ItemKind(good, "goods", R"("BasicPrice": 20)");
        Cat("cat", "FullReset");
        // The text closes the quote after the mode and adds a chance of 0 to each need, so this
        // cat keeps its needs when the reward is taken.
        Cat("lazy_cat", R"(RandomReset", "ResetChance": "0)");
        StartOnMap(R"({ "use": "services/Bubbles" }, { "use": "services/Pricing" })");
        readyRewards = bankRequests = 0;
        EntityTamagochi::OnRewardReady.Add<&CountReady>();
        for (const char* good : {"bone", "soup", "rug"}) Give(good, 20);
    }
    // The kept action must not outlive the player it was made for.
    ~Pet() override { buyMissing = nullptr; }

    // Soup and rug give 50 each and are limited to 50 each, so neither can fill the warmth of 100
    // alone.
    void Cat(std::string_view name, std::string_view mode) {
        EntityKind(Format("pets/{0}", name), Format(R"({ "prefab": "pet/Puppy", "behaviour": { "is": "EntityTamagochi",
            "rewards": [{ "item": "mouse", "count": "2 * L" }], "rewardsTimeout": 3600, "metrics": [
                { "type": "Hunger", "Mode": "{0}", "items": [{ "itemType": "bone" }] },
                { "type": "Warmth", "Mode": "{0}", "items": [{ "itemType": "soup", "meterPerItem": 50, "max": 50 },
                                                           { "itemType": "rug", "meterPerItem": 50, "max": 50 }] },
                { "type": "Happiness", "Mode": "{0}", "max": 2, "isSwipeType": true }] },
            "components": { "MAP": { "Size": [3, 1, 3] }, "JOB": {} } })",
                                                    mode));
    }
    static EntityTamagochi& Cat() { return Find<EntityTamagochi>("cat"); }
    // The order is that of the kind: hunger, warmth, happiness.
    static std::vector<int> Needs(const EntityTamagochi& pet) {
        std::vector<int> needs;
        for (const MetricSettings* metric : pet.Metrics()) needs.push_back(metric->Current());
        return needs;
    }
    static bool Feed(EntityTamagochi& pet, std::string_view food) { return pet.AddItem(ItemId(food)); }
    static void Satisfy(EntityTamagochi& pet) {
        // This ends because a food is refused once its share is full. With 20 of each in store,
        // none runs out before that.
        while (Feed(pet, "bone") || Feed(pet, "soup") || Feed(pet, "rug")) {
        }
        pet.MakeSwipe();
        pet.MakeSwipe();
    }
};

}

TEST_F(Pet, EatsUntilItHasEnoughAndTakesNothingMore) {
    auto& cat = Create<EntityTamagochi>("cat");
    EXPECT_FALSE(Feed(cat, "mouse")) << "He has none";
    Give("mouse", 1);
    EXPECT_FALSE(Feed(cat, "mouse")) << "It doesn't eat them";
    // One bone counts 15, so six make 90 and the seventh fills the need, which then reads 100 and
    // not 105.
    for (int i = 0; i < 7; ++i) EXPECT_TRUE(Feed(cat, "bone"));
    EXPECT_FALSE(Feed(cat, "bone"));
    EXPECT_EQ(Count("bone"), 13);
    Feed(cat, "soup");
    for (int i = 0; i < 2; ++i) cat.MakeSwipe();
    EXPECT_THAT(Needs(cat), ElementsAre(100, 50, 2));
    EXPECT_FALSE(cat.RewardIsGenerating());
    // The last need filled starts the reward by itself, with no further call.
    Feed(cat, "rug");
    EXPECT_TRUE(cat.RewardIsGenerating());
}

TEST_F(Pet, TheRewardComesInTimeAndIsTakenOnce) {
    auto& cat = Create<EntityTamagochi>("cat");
    Satisfy(cat);
    // When exactly the timeout has passed it isn't ready yet, so the tests wait two seconds more.
    Pass(3600);
    EXPECT_FALSE(cat.RewardIsReady() || cat.RewardTake());
    Pass(2);
    RunFor(0.2);
    EXPECT_EQ(readyRewards, 1) << "Also without a restart";

    Give("soup", 200);
    EXPECT_FALSE(cat.RewardTake()) << "The barn is full, and it waits";
    // The refused take must not have used up the reward, so once there is room it can still be
    // had.
    Items().RemoveItem(Stack("soup", Count("soup")));
    EXPECT_TRUE(cat.RewardTake());
    EXPECT_FALSE(cat.RewardTake());
    EXPECT_EQ(Count("mouse"), 2 * Me().Level());
    EXPECT_THAT(Needs(cat), ElementsAre(0, 0, 0));
    EXPECT_FALSE(cat.RewardIsGenerating());
}

TEST_F(Pet, OneThatStaysContentBeginsTheNextRewardAtOnce) {
    auto& cat = Create<EntityTamagochi>("lazy_cat");
    Satisfy(cat);
    Pass(3602);
    EXPECT_TRUE(cat.RewardTake());
    EXPECT_THAT(Needs(cat), ElementsAre(100, 100, 2));
    // The new wait counts from the moment of taking, not from when the last reward was ready.
    EXPECT_EQ(cat.RewardReadyTime(), Clocks::Time() + 3600);
}

TEST_F(Pet, NeedsAndTimerOutlastTheGame) {
    auto& first = Create<EntityTamagochi>("cat");
    Feed(first, "bone");
    first.MakeSwipe();
    // The restart builds the pet anew, so from here on it is looked up again instead of using the
    // old reference.
    Restart(60);
    EXPECT_THAT(Needs(Cat()), ElementsAre(15, 0, 1));
    Satisfy(Cat());
    const int64_t due = Cat().RewardReadyTime();
    Restart(3000);
    EXPECT_EQ(Cat().RewardReadyTime(), due);
    // With 600 seconds left, a day back would make it 87000. The wait is cut to one full timeout.
    Restart(-86'400);
    EXPECT_EQ(Cat().RewardReadyTime(), Clocks::Time() + 3600)
        << "a clock set back makes it wait no longer than at first";
    // The same while the game runs. The event has to come after one timeout, so the cut can't be
    // lost between the frames.
    Skip(-86'400);
    readyRewards = 0;
    Pass(3602);
    RunFor(0.2);
    EXPECT_EQ(readyRewards, 1);
}

TEST_F(Pet, ReadsWhateverARecordSays) {
    auto& cat = Create<EntityTamagochi>("cat");
    const std::string bone = ToText(ItemId("bone")), soup = ToText(ItemId("soup"));
    // Each record is the pet's current one with three members replaced: levels by the place of the
    // need, foods by the item's id, and the time as text.
    auto read = [&](const JsonValue& levels, const JsonValue& foods, const JsonValue& time) {
        JsonObject json = cat.Serialize();
        json.Set("cr", levels), json.Set("ct", foods), json.Set("rt", time);
        cat.Deserialize(json);
        return Needs(cat);
    };
    // The huge amount of soup is cut to its 50, and the key that is no item is passed over.
    EXPECT_THAT(read(JsonObject{{"2", 1}}, JsonObject{{bone, 30}, {soup, 1e300}, {"x", 5}}, "77"),
                ElementsAre(30, 50, 1));
    EXPECT_EQ(cat.RewardReadyTime(), 77);
    EXPECT_THAT(read("x", JsonObject{{bone, 60}}, "88"), ElementsAre(30, 50, 1)) << "Nothing of it is read";
    EXPECT_EQ(cat.RewardReadyTime(), 77);
    // Negative amounts read as 0 and a time that is no number as none. The soup isn't mentioned
    // and keeps its 50.
    EXPECT_THAT(read(JsonObject{{"2", -9}}, JsonObject{{bone, -1}}, "soon"), ElementsAre(0, 50, 0));
    EXPECT_EQ(cat.RewardReadyTime(), 0);
    // The largest 64-bit time: working out a price from it must not go wrong, nor may the reward
    // seem ready.
    read(JsonObject{{"2", 1}}, 3, "9223372036854775807");
    cat.SpeedupPrice();
    EXPECT_FALSE(cat.RewardIsReady());
}

TEST_F(Pet, ASpeedUpIsPaidOrTheBankOpens) {
    Payment::OnBankWindowRequested.Add<&CountBank>();
    auto& cat = Create<EntityTamagochi>("cat");
    cat.SpeedUp();
    EXPECT_FALSE(cat.RewardIsGenerating()) << "There was nothing to speed up";
    Satisfy(cat);
    // 3600 - 3510 leaves the 90 seconds for which the price is asked.
    Pass(3510);
    const double price = GamePricing::SpeedUpPrice(90);
    ASSERT_GT(price, 0);
    cat.SpeedUp();
    EXPECT_EQ(bankRequests, 1);
    EXPECT_FALSE(cat.RewardIsReady());
    // Exactly the price, so none left over shows that it was taken once and in full.
    Give("gems", price);
    cat.SpeedUp();
    EXPECT_EQ(Count("gems"), 0);
    EXPECT_TRUE(cat.RewardIsReady());
    // This goes past the time at which the reward would have come anyway, and it must not be
    // announced again.
    Pass(200);
    RunFor(0.2);
    EXPECT_EQ(readyRewards, 1);
}

TEST_F(Pet, WhatHeLacksIsBoughtAndEatenOnceAndOnlyWhileItIsHungry) {
    Payment::OnConfirmationRequested.Add<&KeepOffer>();
    Give("gems", 50);
    auto& cat = Create<EntityTamagochi>("cat");
    Items().RemoveItem(Stack("bone", 20));
    EXPECT_FALSE(UITamagochiController::AddItem(cat, ItemId("bone")));
    ASSERT_TRUE(buyMissing);
    // The action is taken out before it runs, so an offer that came later would show.
    std::exchange(buyMissing, nullptr)();
    EXPECT_THAT(Needs(cat), ElementsAre(15, 0, 0));
    EXPECT_EQ(Count("bone"), 0);

    Give("soup", 1);
    Feed(cat, "soup");
    // There is soup in store and the cat still wants warmth, but the share of the soup is full.
    // With the store empty as well, nothing may be offered for sale that it wouldn't eat.
    EXPECT_FALSE(UITamagochiController::AddItem(cat, ItemId("soup")));
    Items().RemoveItem(Stack("soup", Count("soup")));
    EXPECT_FALSE(UITamagochiController::AddItem(cat, ItemId("soup")));
    EXPECT_FALSE(buyMissing);
}

TEST_F(Pet, AFriendsPetOwesTheVisitorNothingAndAsksNothingOfHim) {
    Satisfy(Create<EntityTamagochi>("cat"));
    Pass(3602);
    RunFor(0.2);
    const std::string farm = SavedSection("en").ToJson();
    readyRewards = 0;
    // The friend's farm is a copy of the player's own with its reward ready, so only the visit can
    // make the difference.
    VisitFriend({{"en", farm}});
    AwaitEntities();
    RunFor(2);
    EntityTamagochi& theirs = Cat();
    EXPECT_TRUE(theirs.RewardIsReady() && theirs.ViewObject());
    EXPECT_EQ(readyRewards, 0);
    EXPECT_FALSE(Bubbles::Get(theirs.GetBubbleNode(), "reward"));
    theirs.RewardTake();
    EXPECT_EQ(Count("mouse"), 0);
    ReturnHome();
    AwaitEntities();
    RunFor(2);
    // At home the reward still waits, and loading the farm announces it again.
    EXPECT_EQ(readyRewards, 1);
    EXPECT_TRUE(Bubbles::Get(Cat().GetBubbleNode(), "reward"));
}

TEST_F(Pet, OnlyTheOneThatIsFedShowsIt) {
    Give("bread", 8);
    // Two of one kind share a prefab, so a state kept with the kind instead of the pet would show
    // on both.
    auto& fed = Create<EntityTamagochi>("puppy", {-6, 0, 0});
    auto& other = Create<EntityTamagochi>("puppy", {6, 0, 0});
    RunFor(3);
    auto bowl = [](const EntityBase& pet) { return pet.ViewGameObject()->FindChild("home/fullBowl")->IsActive(); };
    auto eats = [](const EntityBase& pet) {
        return pet.GetViewComponentInChildren<Animator>()->CurrentState().IsName("Eat");
    };
    for (int i = 0; i < 4; ++i) Feed(fed, "bread");
    Frames(2);
    EXPECT_TRUE(bowl(fed) && eats(fed));
    EXPECT_FALSE(bowl(other) || eats(other));
    EXPECT_THAT(Needs(other), ElementsAre(0, 0, 0));
    // A reload builds new pets, so the bowls are counted over all of them rather than through the
    // old references.
    auto fullBowls = [&] {
        return std::ranges::count_if(Entities().GetEntities<EntityTamagochi>(), [&](auto* pet) { return bowl(*pet); });
    };
    SaveAndReload();
    EXPECT_EQ(fullBowls(), 1);
    VisitFriend({{"en", SavedSection("en").ToJson()}});
    AwaitEntities();
    RunFor(1);
    EXPECT_EQ(fullBowls(), 1) << "as his owner left them";
}

// Uses the base fixture, because it needs the pet's window and the link from behaviour to window,
// which are not in the scene of the cats.
TEST_F(MapObjectTest, ATapOnAPlaceToStrokeOpensThePetAndStrokingItAllocatesNothing) {
    StartOnMap(TestInterface::Alone(R"({ "use": "windows/Pet" })") + R"(, { "use": "services/Bubbles" },
        { "entityGUIManager": { "BehaviourLinks": [{ "Behaviour": "EntityTamagochi", "Type": "UITamagochi" }] } })");
    TestInterface::Settle();
    auto& pet = Create<EntityTamagochi>("puppy");
    auto placeOf = [&](std::string_view target) {
        const SceneObject* object = pet.ViewGameObject()->FindChild(Format("home/puppy/body/{0}", target));
        return object->GetComponent<BoxCollider>()->WorldBounds().center;
    };
    // The camera looks beside the pet first. Otherwise finding it in the middle after the tap
    // would prove nothing.
    WorldTouches::LookAt({6, 0, 0});
    WorldTouches::Tap(placeOf("back"));
    RunFor(2);
    ASSERT_THAT(TestInterface::OpenWindows(), ElementsAre("UITamagochi"));
    const float width = float(Screen::Size().x);
    EXPECT_NEAR(WorldTouches::ScreenPoint(placeOf("back")).x, width / 2, width / 20) << "who was beside the middle";

    UITamagochiController::SelectActiveMetric(*pet.SwipeMetric());
    Frames();
    Input::Press(CenterOf("Pet/tile"));
    Frames(2);
    for (const char* target : {"head", "back"}) {
        // The place is asked for anew each time, since the camera has moved and the body may move
        // too. One stay on each of the two places makes the two strokes.
        Input::Move(WorldTouches::ScreenPoint(placeOf(target)));
        RunFor(1);
    }
    // Measured while the finger is still down, so it is the stroking itself that must not
    // allocate.
    EXPECT_EQ(AllocationsIn([] { Frames(20); }), 0u);
    EXPECT_EQ(pet.SwipeMetric()->Current(), 2);
    Input::Release();

    while (!pet.SwipeMetric()->IsFull()) pet.MakeSwipe();
    // A full need would normally be a reason to refuse, but the tile for stroking has to stay
    // active.
    Frames(3);
    EXPECT_TRUE(UIFeedBase::CurrentFeedWindow()->RecipeItems().Tiles().at(0)->Active()) << "who likes may go on";
}
