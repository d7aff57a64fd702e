/*
 * Follows a producer that is fed once and then gives a whole series of products, each of which has
 * to be collected before the next is made. The constructor already starts the map and creates one
 * hungry hog, so a test can begin by feeding it. The hog is looked up anew on each use, because
 * restarts and reloads replace it.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/Sprite.h"
#include "entities/producers/EntityMovingProducer.h"
#include "entities/producers/ProducerTest.h"
#include "ui_widgets/bubbles/rules/FactoryBubbleCreator.h"
#include "ui_widgets/bubbles/rules/HouseBubbleCreator.h"

namespace {

// Holds the consent to the latest purchase request, so a test can look at the state in between and
// then agree by calling it. Refusals are dropped.
Callback<> acceptPayment;
void KeepRequest(const ItemList&, Callback<> onAccept, Callback<>, const Item&) { acceptPayment = onAccept; }

class MovingProducer : public ProducerTest {
protected:
    MovingProducer() {
        Producer("hog", R"({ "is": "EntityMovingProducer" })",
                 R"("RecipeList": [{ "Item": "loaf", "Components": { "rye": 2 }, "Time": 60 }])",
                 R"("children": [{ "name": "bubble node" }])");
        Start();
        Create("hog");
    }
    static EntityMovingProducer& Hog() { return Find<EntityMovingProducer>("hog"); }
    // As a tap does.
    static bool Tap() { return MapOf(Hog()).OnSelectFirst.Any(false, true); }
};

}

TEST_F(MovingProducer, OneFeedingGivesTwentyProductsAlsoWhenTheGameIsLeftWhileOneWaits) {
    EXPECT_TRUE(Hog().IsHungry() && MapOf(Hog()).FocusOnTap && !MapOf(Hog()).IsDraggable());
    EXPECT_FALSE(Hog().StartJob(Good("nail")));
    // One feeding costs two rye, which leaves one. The second attempt is refused and must not take
    // that one.
    Give("rye", 3);
    EXPECT_TRUE(Hog().StartJob(Good("rye")));
    EXPECT_FALSE(Hog().StartJob(Good("rye")));
    EXPECT_EQ(Count("rye"), 1);
    EXPECT_FALSE(Tap() || MapOf(Hog()).FocusOnTap);

    // The first product comes after 3 seconds already, each later one takes the full 60.
    Pass(3);
    int found = 0;
    // The bound of 30 ends the loop if the hog never gets hungry again.
    for (; !Hog().IsHungry() && found < 30; ++found) {
        if (found) Pass(60);
        // A product is waiting when the game is left for 500 seconds. That time must not be turned
        // into further products, or the count would not come out at 20.
        if (found == 7) Restart(500);
        if (found == 8) SaveAndReload();
        ASSERT_TRUE(Hog().IsReady() && !Hog().IsWorking()) << found;
        EXPECT_TRUE(Tap());
    }
    EXPECT_EQ(found, 20);
    EXPECT_EQ(Count("loaf"), 20);
    EXPECT_TRUE(MapOf(Hog()).FocusOnTap);
}

TEST_F(MovingProducer, AShortageIsBoughtOrNothingStarts) {
    Payment::OnConfirmationRequested.Add<&KeepRequest>();
    Give("gems", 50);
    // There is no rye, so the start is only put off: the hog stays hungry until the purchase is
    // accepted.
    EXPECT_FALSE(Hog().StartJob());
    EXPECT_TRUE(Hog().IsHungry());
    acceptPayment();
    EXPECT_TRUE(Hog().IsWorking());
    // One of the twenty is already in the making.
    EXPECT_EQ(Hog().Charges(), 19);
}

TEST_F(MovingProducer, ReadsWhateverARecordSays) {
    JsonObject json = Hog().Serialize();
    // Numbers are held between 0 and 10,000. Text gives the default of 19 and not the 10,000 left
    // from the case before, and so does a missing entry.
    for (auto [saved, expected] : {std::pair<JsonValue, int>{7, 7}, {-3, 0}, {1e300, 10'000}, {"x", 19}}) {
        json.Set("c", saved);
        Hog().Deserialize(json);
        EXPECT_EQ(Hog().Charges(), expected);
    }
    json.Remove("c");
    Hog().Deserialize(json);
    EXPECT_EQ(Hog().Charges(), 19);
}

TEST_F(MovingProducer, TheHouseRulesShowWhatItAsksForAndThatItWasFed) {
    // Takes the factory's rules off these events first, so that only the house rules put up
    // bubbles.
    for (auto* event :
         {&EntityProducer::OnReady, &EntityProducer::OnIdle, &EntityProducer::OnCollect, &EntityProducer::OnStart})
        event->Remove<&FactoryBubbleCreator::ValidateBubbles>();
    HouseBubbleCreator::Init();
    BubbleNode& anchor = *Hog().GetBubbleNode();
    // Called by hand, since the hog was created before the house rules began to listen.
    HouseBubbleCreator::OnIdle(Hog());
    ASSERT_TRUE(anchor.GroupFind("ind"));
    EXPECT_EQ(anchor.GroupFind("ind")->GetBubble<BubbleIcon>()->GetSprite()->Name(), "wheat");

    Give("rye", 2);
    Hog().StartJob();
    RunFor(1);
    ASSERT_EQ(anchor.Count(), 1);
    EXPECT_FALSE(anchor.GroupFind("ind"));
    RunFor(1.5);
    EXPECT_EQ(anchor.Count(), 1);
}
