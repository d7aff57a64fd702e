/*
 * Clears garbage, restores an overgrown statue and follows a bush through its life, checking both
 * what the farm holds and which pictures it shows. The tests mostly call Collect directly, then
 * let game time run, since an entity outlives the call by the length of its animation. Ref turns
 * false once its entity is gone, which is how they see the end of it.
 */
#include "PlayTest.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/system/Input.h"
#include "entities/collectables/EntityGarbage.h"
#include "entities/collectables/EntityMorphable.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/collectables/SwipeCleanTarget.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "state/entities/PlayerEntities.h"
#include "support/TestLessons.h"
#include "support/WorldTouches.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

class Clearing : public PlayTest {
protected:
    // The farm must have one of this kind. The cast to a reference throws if it is of another
    // class, so a wrong T ends the test at once.
    template <class T> static T& First(std::string_view kind) {
        return dynamic_cast<T&>(*PlayerEntities::Current()->GetEntity(kind));
    }
    static int CountOf(std::string_view kind) { return PlayerEntities::Current()->CountOf(&Kind(kind)); }
    // Returns the sprites of the renderers below the entity. A renderer without a picture adds a
    // null, which callers have to expect.
    static std::vector<Sprite*> Pictures(const EntityBase& entity) {
        std::vector<Sprite*> shown;
        for (SpriteRenderer* renderer : entity.ViewGameObject()->GetComponentsBelow<SpriteRenderer>())
            shown.push_back(renderer->GetSprite());
        return shown;
    }
};

TEST_F(Clearing, WhatIsInReachAtALevelIsClearedByThatLevelsTools) {
    Launch(3);
    Play("look dead_tree\ntap dead_tree");
    EXPECT_TRUE(SoaringText::Instance()->IsActive());

    int inReach = 0;
    for (EntityGarbage* garbage : PlayerEntities::Current()->GetEntities<EntityGarbage>()) {
        if (!garbage->GetData<ComponentMapObjectData>()->IsClickable()) continue;
        ++inReach;
        EXPECT_TRUE(AreaManager::GetArea(0)->IsInside(garbage->Position()));
        // Level 3 garbage can be collected here and level 4 can't. The count of 8 below keeps the
        // loop from passing with nothing to look at.
        EXPECT_EQ(garbage->CanCollect(), garbage->GetEntityData().level <= 3) << garbage->Name();
    }
    EXPECT_EQ(inReach, 8);

    Ref<EntityGarbage> stump = &First<EntityGarbage>("stump");
    // Noted now, because the stump can't be asked for its position once it is gone. It still
    // stands after 2.8 seconds and has left its cell by 3.2.
    const Vector3 place = stump->Position();
    const double axes = Count("axe");
    ASSERT_EQ(stump->Collect(false), CollectResult::Success);
    RunFor(2.8);
    EXPECT_TRUE(stump);
    RunFor(0.4);
    EXPECT_FALSE(Map::Instance()->NodeAt(place)->GetObject());
    EXPECT_EQ(Count("axe"), axes - 1);
}

TEST_F(Clearing, EachBlowShowsOnABoulder) {
    Launch(6);
    Ref<EntityGarbage> boulder = &First<EntityGarbage>("boulder");
    // A set keeps equal pictures once, so three blows give three entries only if the boulder looks
    // different before each of them.
    std::set<Sprite*> looks;
    for (int blow = 0; blow < 3; ++blow) {
        Play("look boulder\nwait 0.5");
        ASSERT_TRUE(boulder);
        for (Sprite* sprite : Pictures(*boulder))
            if (sprite && sprite->Name().starts_with("boulder")) looks.insert(sprite);
        ASSERT_EQ(boulder->Collect(false), CollectResult::Success);
        RunFor(4);
    }
    EXPECT_FALSE(boulder);
    EXPECT_EQ(looks.size(), 3u);
}

TEST_F(Clearing, TheLessonPassesOverStumpsOnLandThatIsForSale) {
    TestLessons::arePlayed = true;
    Launch(3);
    for (EntityGarbage* garbage : PlayerEntities::Current()->GetEntities<EntityGarbage>())
        if (&garbage->GetEntityData() == &Kind("stump") && garbage->GetData<ComponentMapObjectData>()->IsClickable())
            garbage->Destroy();
    // With the stumps in reach removed, those left are on land that can't be used yet. Without at
    // least one of them the lesson would have nothing to pass over, and the test would show
    // nothing.
    ASSERT_GT(CountOf("stump"), 0);

    Tutorial& lesson = **std::ranges::find(Tutorial::Existing(), "lesson_garbage", &Tutorial::SavegameKey);
    // Sets the count back, so that an earlier play doesn't keep the lesson from beginning. It then
    // has 60 seconds to end by itself.
    Tutorials::PlayeCountSet(lesson, 0);
    lesson.TryBegin();
    EXPECT_TRUE(RunUntil([&] { return !lesson.IsPlaying(); }, 60));
    EXPECT_TRUE(Player::Current()->Save());
}

TEST_F(Clearing, AFingerFindsEachPartOfTheStatueWhichIsThenThereOnce) {
    Launch(6);
    auto& statue = First<EntityMorphable>("overgrown_statue");
    auto& rubbed = *statue.GetViewComponent<SwipeCleanTarget>();
    Play("look overgrown_statue\nwait 1");
    // Each part needs three passes: the statue must not count as clean before the first, second or
    // third round, but must after the last.
    for (int round = 0; round < 3; ++round) {
        EXPECT_FALSE(rubbed.CheckClean());
        for (const CleanableTarget& part : rubbed.Targets()) {
            Input::Move(WorldTouches::ScreenPoint(part.GetGameObject()->Position()));
            // The map needs frames to notice the moved pointer before it is asked what lies under
            // it.
            Frames(2);
            rubbed.MakeSwap(Map::GetScreenPointObject());
        }
    }
    EXPECT_TRUE(rubbed.CheckClean());
    ASSERT_EQ(statue.Collect(false), CollectResult::Success);
    LeaveFor(60);
    EXPECT_EQ(CountOf("overgrown_statue"), 0);
    EXPECT_EQ(CountOf("statue"), 1);
}

TEST_F(Clearing, APlantFromTheShopShowsHowItIsAlsoAfterARestart) {
    using testing::Contains;
    Launch(5);
    Buy("blueberry_bush", {8.5f, 0, -12.5f});
    // Finds the bush again at each use, since LeaveFor lies between them.
    auto bush = []() -> EntityPlant& { return First<EntityPlant>("blueberry_bush"); };
    EXPECT_THAT(Pictures(bush()), Contains(&Sprite::Get("fruit_blossom")).Times(4));

    LeaveFor(3600);
    RunFor(1.1);
    // Four blossoms have become four berries, and taking one leaves three.
    ASSERT_TRUE(bush().Jobs()->ClaimDrop({.one = true}));
    EXPECT_THAT(Pictures(bush()), Contains(&Sprite::Get("blueberry")).Times(3));

    bush().ForceLivesRemove();
    LeaveFor(60);
    // ElementsAre allows no other picture beside the dead bush, where Contains would let leftover
    // fruit pass.
    EXPECT_THAT(Pictures(bush()), testing::ElementsAre(&Sprite::Get("blueberry_bush_dead")));
    bush().SetLives(bush().LivesMax());
    EXPECT_THAT(Pictures(bush()), Contains(&Sprite::Get("blueberry_bush")));
}
