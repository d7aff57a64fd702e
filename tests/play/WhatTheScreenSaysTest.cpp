/*
 * Checks what a player would see, by playing scripts and then reading texts, sprites, colours and
 * positions from the live scene. Most steps leave the game in a state that the next step builds
 * on, such as a basket still held or a building still being dragged, so their order within a test
 * matters. Prices are the exception: they are computed from stub jobs, without touching the
 * screen.
 */
#include "camera/bubbles/BubbleIcon.h"
#include "economy/pricing/GamePricing.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "game_steps/achievements/AchievementManager.h"
#include "play/PlayTest.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "support/WorldTouches.h"
#include "windows/recipes/FieldMarker.h"
#include "world/map/Map.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class WhatTheScreenSays : public PlayTest {
protected:
    static std::string Said(std::string_view path) { return WidgetAt<Text>(path).GetText(); }
    static bool Seen(std::string_view path) { return FindWidget(path) != nullptr; }
};

TEST_F(WhatTheScreenSays, TheFieldToBeginWithIsMarkedUntilTheBasketHasReachedIt) {
    Launch();
    // The reference is kept through all the scripts below, so each check reads the same object.
    const SceneObject& marker = *Scenes::Find<FieldMarker>()->GetObject().FindChild("marker");
    Play("tap field:2\nwait 1");
    ASSERT_TRUE(marker.IsActive());
    EXPECT_EQ(marker.Position(), All("field")[1]->Position());
    EXPECT_THAT(Said("Produce/prompt"), testing::HasSubstr("marked field"));
    // The basket is held down and never let go: passing over field:1, which is not the marked one,
    // must leave the marker on, and only field:2 puts it out.
    Play("down Produce/tiles/tile\nmove field:1\nwait 0.2");
    EXPECT_TRUE(marker.IsActive());
    Play("move field:2\nwait 0.2");
    EXPECT_FALSE(marker.IsActive());
}

TEST_F(WhatTheScreenSays, ASaleShowsItsGoodsAndAFullQueueSaysSoWhileItIs) {
    Launch();
    Play("give wheat 20\nlook farm_stand\ntap farm_stand\nwait 1");
    EXPECT_EQ(WidgetAt<Image>("Factory/tiles/handle/icon").GetSprite()->Name(), "wheat");
    EXPECT_THAT(Said("Factory/prompt"), testing::HasSubstr("sell them for 12 coins"));
    // Two sales fill the queue, and the prompt changes from the offer to saying so. Skipping 15
    // seconds below frees a place, and the offer must return.
    Play("drag Factory/coins farm_stand\ndrag Factory/coins farm_stand\nwait 0.2");
    EXPECT_THAT(Said("Factory/prompt"), testing::HasSubstr("full"));
    Play("skip 15\nwait 2");
    EXPECT_THAT(Said("Factory/prompt"), testing::HasSubstr("sell"));
}

TEST_F(WhatTheScreenSays, APlaceOrPriceThatIsRefusedLooksSo) {
    Launch();
    // Looks up the dragged object on each call, so it may only be used while something is being
    // dragged.
    auto greyButtons = [] {
        return std::ranges::count_if(Map::DraggedObject()->GetSceneObject().GetComponentsBelow<Group>(false),
                                     &Group::IsGrey);
    };
    // Holding for 2.2 seconds picks the bakery up. Over the dairy the place is taken, so one
    // button turns grey and the building is drawn at 0.85 opacity.
    Play("down bakery\nwait 2.2\nmove dairy\nwait 0.5\nup\nwait 1");
    // Has to hold before greyButtons may run, as that dereferences the dragged object.
    ASSERT_TRUE(Map::IsDragging());
    EXPECT_EQ(greyButtons(), 1);
    EXPECT_FLOAT_EQ(The("bakery").GetViewComponentInChildren<SpriteRenderer>()->GetColor().a, 0.85f);
    Play("down bakery\nmove @2.7,2.7\nwait 0.5\nup\nwait 1");
    EXPECT_EQ(greyButtons(), 0);
    // Ends the drag, so that the taps on the shop below start from a clean state.
    Map::Instance()->DragCancel(true);

    Play("tap MainDisplay/shop\ntap Shop/cottage\nwait 0.5");
    EXPECT_FALSE(Seen("Shop/tooDear"));
    // Leaves a single coin while the shop stays open, so the card has to change without being
    // opened again.
    PlayerItems::Current()->RemoveItem(Item::CoinID(), Count("coins") - 1);
    EXPECT_TRUE(Seen("Shop/tooDear")) << "also what is in sight already";
}

TEST_F(WhatTheScreenSays, AMassSpeedUpTakesOffWhatItSaysAndCostsMoreThanOneAlone) {
    // The least that pricing needs of a job: the time left and the kind it belongs to.
    struct Job : GamePricing::IHandle {
        int Timer() const override { return seconds; }
        const DatabaseEntry* Entry() const override { return kind; }
        const EntityData* kind = &Kind("chicken");
        int seconds = 0;
    };
    Launch();
    Job busy, idle;
    busy.seconds = 100;
    const double one = GamePricing::SpeedUpPrice(&busy);
    for (size_t count = 2; count <= 10; ++count) {
        std::vector<const GamePricing::IHandle*> jobs(count, &busy);
        const float discount = GamePricing::MassSpeedUpDiscount(jobs);
        EXPECT_GE(discount, 0.01f) << count;
        EXPECT_LE(GamePricing::SpeedUpPrice(jobs), one * double(count) * (1 - discount)) << count;
        // From the third on, the jobs get nothing left to do. Of 10 jobs two are then still busy,
        // and the discount for ten must not push their price down to that of one. With a count of
        // 2 the range is empty and both stay busy.
        std::fill(jobs.begin() + 2, jobs.end(), &idle);
        EXPECT_GT(GamePricing::SpeedUpPrice(jobs), one) << "two of " << count;
    }
}

TEST_F(WhatTheScreenSays, OverTheManorAMedalStandsWhileARewardWaitsAndNothingElse) {
    Launch(7);
    // Lets two seconds pass first, so that a bubble has time to come or go, then lists the icons
    // found below the manor.
    auto shown = [] {
        RunFor(2);
        std::vector<std::string> icons;
        const auto& manor = *PlayerEntities::Current()->GetEntity("manor")->ViewGameObject();
        for (auto* bubble : manor.GetComponentsBelow<BubbleIcon>(false)) icons.push_back(bubble->GetSprite()->Name());
        return icons;
    };
    AchievementManager::Instance()->OnAchievementReady(-1);
    EXPECT_THAT(shown(), IsEmpty());
    AchievementManager::Instance()->OnAchievementReady(1);
    EXPECT_THAT(shown(), ElementsAre("medal_silver"));
    AchievementManager::Instance()->OnAchievementReady(-1);
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(WhatTheScreenSays, CowsOnOneSpotAreSeenSideBySide) {
    Launch();
    const auto& cows = Yard("cow_pasture").Units();
    cows[0]->SetViewObjectWorldPosition(cows[1]->Position());
    RunFor(2);
    // Measures between the drawn bodies, because the cow itself was just put on the other's spot.
    auto seenAt = [](const EntityAnimal* cow) { return cow->ViewGameObject()->FindChild("body")->Position(); };
    EXPECT_GT(glm::distance(seenAt(cows[0]), seenAt(cows[1])), 1);
}

TEST_F(WhatTheScreenSays, UprightTheWholeFarmIsInSight) {
    // Set before Launch, so that the farm starts on the upright screen. The rectangle below has
    // the same 900 by 1600.
    Screen::SetSize({900, 1600});
    Launch();
    RunFor(3);
    for (Vector3 place : {Yard("cow_pasture").Position(), The("feed_mill").Position()})
        EXPECT_TRUE(Rect(0, 0, 900, 1600).Contains(WorldTouches::ScreenPoint(place)));
}

}
