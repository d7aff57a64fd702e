/*
 * A pet is bought, fed, brushed and rewarded, with real touches wherever the touch itself matters.
 * Feeding is a drag from the pet window to the puppy, while brushing is one long touch that moves
 * between places on its body. When its needs are met a reward begins to be made, and it can be
 * taken after a wait or hurried with gems. The pet's metrics and the open windows show how far
 * this has come.
 */
#include "camera/GameCamera.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "play/PlayTest.h"
#include "side_features/pet/EntityTamagochi.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PetPlay : public PlayTest {
protected:
    static EntityTamagochi& Puppy() { return *PlayerEntities::Current()->GetEntity<EntityTamagochi>(); }
    // The place is a collider below the puppy's view, and its centre is turned into a screen
    // point. It is worked out anew at each call, so a puppy that has moved is still hit.
    static Vector2 Target(std::string_view name) {
        const SceneObject* target = Puppy().ViewGameObject()->FindChild(Format("home/puppy/body/{0}", name));
        return WorldTouches::ScreenPoint(target->GetComponent<BoxCollider>()->WorldBounds().center);
    }
    static void MoveTo(Vector2 point) {
        Input::Move(point);
        // The frames let the game see this point before the finger goes on to the next.
        Frames(2);
    }
};

}

TEST_F(PetPlay, ThePuppyIsFedWarmedAndStrokedAndThanksWithAPresent) {
    Launch(6);
    Buy("puppy", {8, 0, -13});
    Play("look puppy\ntap puppy\nwait 1.5");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UITamagochi"));
    // One loaf brings this metric to 25, as the last test shows, so four are given to fill it.
    for (int i = 0; i < 4; ++i) Play("drag Pet/bread puppy\nwait 0.3");
    Play("tap metrics/Need:2\nwait 0.3\ndrag Pet/wheat puppy\nwait 0.3\ndrag Pet/milk puppy\nwait 0.3");
    EXPECT_TRUE(Puppy().Metrics()[0]->IsFull() && Puppy().Metrics()[1]->IsFull());

    // The puppy stands still under the brush. Staying on a place is one stroke.
    Play("tap metrics/Need:3\nwait 0.3");
    Input::Press(CenterOf("Pet/tile"));
    Frames(2);
    MoveTo(Vector2(Screen::Size()) * Vector2(0.1f, 0.6f));
    EXPECT_FALSE(FindWidget("Pet/back"));
    const MetricSettings& strokes = *Puppy().SwipeMetric();
    // Arriving at the head is the first stroke, and half a second of rest there adds none. The
    // four changes of place that follow make it 5.
    MoveTo(Target("head"));
    RunFor(0.5);
    EXPECT_EQ(strokes.Current(), 1);
    for (const char* place : {"back", "head", "back", "rump"}) MoveTo(Target(place));
    EXPECT_EQ(strokes.Current(), 5);
    // Eight more changes of place complete the brushing. The finger is lifted only afterwards, so
    // it is all one touch.
    for (int i = 0; i < 4; ++i) MoveTo(Target("back")), MoveTo(Target("head"));
    Input::Release();
    RunFor(2);
    EXPECT_TRUE(Puppy().RewardIsGenerating());
    Tidy();
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_TRUE(FindWidget("countdown"));

    Play("tap puppy\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIProgressInterface"));
    // The skipped time ends the countdown, but the coins come with the next tap on the puppy.
    Play("tap Progress/close\nwait 0.5\nskip 7202\nwait 2");
    Tidy();
    EXPECT_FALSE(FindWidget("countdown"));
    const double coins = Count("coins");
    Play("look puppy\ntap puppy\nwait 2");
    EXPECT_EQ(Count("coins"), coins + 100);
    // Taking the present also starts the needs anew.
    EXPECT_FALSE(Puppy().Metrics()[0]->IsFull());
    EXPECT_FALSE(Puppy().RewardIsGenerating());
}

TEST_F(PetPlay, AFingerThatIsLostHasFedNothing) {
    Launch(6);
    Buy("puppy", {8, 0, -13});
    Play("look puppy\ntap puppy\nwait 1.5");
    const double bread = Count("bread");
    Input::Press(CenterOf("Pet/bread"));
    Frames(2);
    MoveTo(Target("head"));
    // The touch breaks off over the puppy without a release. The full drag below costs one loaf,
    // which shows that the same way does feed when the finger is lifted.
    Input::LoseFingers();
    RunFor(0.5);
    EXPECT_EQ(Count("bread"), bread);
    Play("drag Pet/bread puppy\nwait 0.3");
    EXPECT_EQ(Count("bread"), bread - 1);
}

TEST_F(PetPlay, ALoafThatHeLacksIsBoughtAndEatenAndGemsEndTheWait) {
    Launch(6);
    Buy("puppy", {8, 0, -13});
    const Item bread = PlayerItems::Current()->GetItem(ItemDatabase::Instance()["bread"]->id);
    // His whole stock is removed, so the drag leads to an offer to buy.
    PlayerItems::Current()->RemoveItem(bread.Id(), bread.Count());
    double gems = Count("gems");
    Play("look puppy\ntap puppy\nwait 1.5\ndrag Pet/bread puppy\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), testing::Contains("UIDialog"));
    Play("tap Dialog/buttons\nwait 1");
    EXPECT_LT(Count("gems"), gems);
    // The bought loaf goes straight to the puppy: none is left over, and the metric stands at 25.
    EXPECT_EQ(Count("bread"), 0);
    EXPECT_EQ(Puppy().Metrics()[0]->Current(), 25);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UITamagochi"));

    // The needs are met directly here, because this part is about the waiting time and not about
    // the touches.
    for (MetricSettings* metric : Puppy().Metrics()) {
        for (const auto& food : metric->items) metric->Add(Item(food.ItemId(), 4));
        for (int i = 0; i < 12; ++i) Puppy().MakeSwipe();
    }
    Tidy();
    gems = Count("gems");
    Play("look puppy\ntap puppy\nwait 1\ntap Progress/one\nwait 2");
    EXPECT_LT(Count("gems"), gems);
    EXPECT_TRUE(Puppy().RewardIsReady());
}
