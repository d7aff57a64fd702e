/*
 * Checks what happens when something is cleared off the map: what a collect costs, when the drop
 * is owned and when it is shown, and what a save or a visit in the middle of the animation leaves
 * behind. Handlers on the game's events write to one shared log, and Heard returns and empties it,
 * so a check sees just what came since the last one. Plants and morphing kinds build on the same
 * fixture and add fruit rounds, replacement by a target and cleaning by rubbing.
 */
#include "CollectablesTest.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/scene/Scenes.h"
#include "entities/collectables/EntityCollectableAnimations.h"
#include "entities/collectables/EntityGarbage.h"
#include "entities/collectables/EntityMorphable.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/collectables/SwipeCleanTarget.h"
#include "state/items/ItemData.h"
#include "ui_widgets/messages/SoaringText.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Ends after so many seconds, at once for 0, or fails.
class ScriptedTool : public EntityCollectableAnimation {
    OBJECT(ScriptedTool, EntityCollectableAnimation)
public:
    // Static, because the game builds the tool from its template and the tests never hold the
    // instance.
    static inline float seconds = 0;
    static inline bool fails = false;

    Routine PlayAnimation(Ref<SceneObject>) override {
        if (seconds > 0) co_await Seconds(seconds);
        if (fails) throw std::runtime_error("The handle broke");
    }
};
FIELDS(ScriptedTool)

namespace {

std::vector<std::string> heard;
bool agrees = true;

std::vector<std::string> Heard() { return std::exchange(heard, {}); }
// The comma logs the question first and then returns the answer, so a vetoed collect is heard too.
bool Asked(EntityCollectable&, bool force) { return heard.push_back(force ? "asked forced" : "asked"), agrees; }
void Collected(EntityCollectable& entity) { heard.push_back(Format("collected {0}", int(entity.Lives()))); }
void Removed() { heard.push_back("removed"); }
// Hidden updates and those without a source are skipped, which keeps what a test hands out with
// Give off the log.
void Shown(Player&, int id, double count, SceneObject* source, DisplayType display, bool) {
    if (display != DisplayType::Hidden && source)
        heard.push_back(Format("{0} {1} at {2}", count, Item(id, 1).Name(), source->Name()));
}
void SeenTap() { heard.push_back("window"); }

bool IsAxeWorking() {
    return std::ranges::any_of(Scenes::FindAll<Animator>(),
                               [](Animator* found) { return found->GetObject().Name() == "Axe"; });
}

}

class Collectables : public CollectablesTest {
protected:
    Collectables() {
        Collectable("stump", "EntityGarbage", dropsTimber);
        Collectable("rock", "EntityGarbage", Format(R"({0} "livesMax": 3)", dropsTimber));
        EntityCollectable::OnCollect.Add<&Asked>();
        EntityCollectable::OnCollected.Add<&Collected>();
        EntityGarbage::OnRemoved.Add<&Removed>();
        PlayerItems::ItemUpdatedEventEndGlobal.Add<&Shown>();
    }

    void Start(std::vector<std::string_view> kinds, std::string_view more = toolAnimations) {
        StartOnMap(Placed(std::move(kinds)) + std::string(more));
    }
    static std::string SavedRecords() { return JsonValue(SavedSection("en").GetArray("e")).ToJson(); }
};

TEST_F(Collectables, TheDropIsOwnedAtOnceAndShownWhenTheToolIsDone) {
    Start({"stump"});
    Give("axe", 2);
    Ref<EntityCollectable> stump = Number(1);
    Ref<SceneObject> view = stump->ViewGameObject();
    const Vector3 place = stump->Position();
    EXPECT_FALSE(MapOf(*stump).IsDraggable());

    EXPECT_EQ(stump->Collect(false), Success);
    // Paying with a tool makes the collect a forced one for the handlers, although it was called
    // with false. The timber is owned by now, but no gain has been shown.
    EXPECT_THAT(Heard(), ElementsAre("asked forced", "-1 axe at stump", "collected 0"));
    EXPECT_EQ(Count("timber"), 2);

    // The axe's clip lasts 4 seconds: 3.9 stops just short of its end, and the 0.2 further down go
    // past it.
    RunFor(3.9);
    EXPECT_TRUE(IsAxeWorking());
    EXPECT_FALSE(MapOf(*stump).IsClickable());
    EXPECT_FALSE(stump->CanCollect());
    EXPECT_EQ(stump->Collect(true), UnknownError);
    EXPECT_THAT(Heard(), IsEmpty());

    RunFor(0.2);
    EXPECT_THAT(Heard(), ElementsAre("2 timber at stump", "removed"));
    EXPECT_FALSE(stump);
    EXPECT_FALSE(StandingAt(place));
    EXPECT_TRUE(view);
    RunFor(0.85);
    EXPECT_FALSE(view);
    EXPECT_FALSE(IsAxeWorking());
    EXPECT_EQ(Count("axe"), 1);
}

TEST_F(Collectables, WhatACollectSpendsAndWhenItIsRefused) {
    // One of held is given to the player, offered is passed to Collect, and spent is what must be
    // gone afterwards. A veto gives StorageError even when the collect is forced.
    const struct {
        std::string_view why, members, held, offered;
        bool forced, agrees;
        CollectResult result;
        std::string_view spent;
    } cases[] = {
        {"a tool ignores the full barn", "", "axe", "", false, true, Success, "axe"},
        {"another tool is spent in its place", "", "saw", "saw", false, true, Success, "saw"},
        {"the offered one must be there", "", "axe", "saw", false, true, RequiredItemError, ""},
        {"no tool", "", "saw", "", false, true, RequiredItemError, ""},
        {"forced", "", "axe", "", true, true, Success, ""},
        {"the tool is only shown", R"("useItem": false)", "saw", "", false, true, Success, ""},
        {"free of tools", R"("useItem": false, "itemRequired": null)", "axe", "", false, true, Success, ""},
        {"only this minds the full barn", R"("itemRequired": null)", "axe", "", false, true, StorageError, ""},
        {"a veto", "", "axe", "", true, false, StorageError, ""},
    };
    for (int i = 0; const auto& c : cases)
        Collectable(Format("case{0}", i++), "EntityCollectable", Format("{0} {1}", dropsTimber, c.members));
    Start({}, "");
    // Fills the barn, so a collect that minds its room fails with StorageError.
    Give("brick", 100);

    for (int i = 0; const auto& c : cases) {
        SCOPED_TRACE(c.why);
        Ref<EntityCollectable> thing = &Create<EntityCollectable>(Format("case{0}", i++));
        Give(c.held, 1);
        agrees = c.agrees;
        EXPECT_EQ(thing->Collect(c.forced, c.offered.empty() ? nullptr : Stack(c.offered, 1).Data()), c.result);
        EXPECT_EQ(Count(c.held), c.spent.empty());
        EXPECT_EQ(Count("timber"), c.result == Success ? 2 : 0);
        EXPECT_EQ(thing && thing->Lives() == 1, c.result != Success);

        Heard();
        // A visible gain has to reach the log at once, whether the collect before it succeeded or
        // was refused.
        Items().AddItem(Stack("coins", 1), &Me().GetObject(), ProcessMethod::NoCheck);
        EXPECT_EQ(Heard().size(), 1u) << "effects are still held back";
        for (auto name : {"axe", "saw", "timber"}) Items().RemoveItem(Stack(name, Count(name)));
    }
}

TEST_F(Collectables, SceneGarbageSavesOnlyItsLostLivesAndStaysGone) {
    Start({"stump", "rock"});
    const Vector3 place = Number(2)->Position();
    EXPECT_EQ(SavedRecords(), "[]");

    for (int left : {2, 1}) {
        ASSERT_EQ(Number(2)->Collect(true), Success);
        // Record 5 is the rock placed as number 2. The untouched stump writes none, and the lost
        // life is saved before the tool is done.
        EXPECT_EQ(SavedRecords(), Format(R"([{"eId":5,"lv":{0}}])", left));
        Restart();
        EXPECT_EQ(Number(2)->Lives(), left);
        EXPECT_EQ(StandingAt(place), Number(2));
    }
    Create<EntityGarbage>("rock", {-3.5f, 0, 2.5f}).Collect(true);
    Number(2)->Collect(true);
    // Stops in the middle of the last animation. The load must neither resume it nor show the drop
    // a second time.
    RunFor(1);
    Heard();
    SaveAndReload();
    Frames(2);
    EXPECT_FALSE(IsAxeWorking());
    RunFor(5);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_TRUE(Number(1));
    EXPECT_FALSE(Number(2));
    // Three collects of the placed rock and one of the created rock, 2 timber each; the loads add
    // nothing.
    EXPECT_EQ(Count("timber"), 8);
    EXPECT_EQ(dynamic_cast<EntityGarbage&>(*StandingAt({-3.5f, 0, 2.5f})).Lives(), 2);

    // Numbers are brought into the range from 0 to livesMax, here 3, and a value that isn't a
    // number leaves the lives full.
    for (auto [saved, lives] : {std::pair{"1e30", 3}, {"-7", 0}, {"[]", 3}}) {
        LoadEntities(Format(R"({ "e": [ { "eId": 5, "lv": {0} } ] })", saved));
        EXPECT_EQ(Number(2)->Lives(), lives) << saved;
    }
}

TEST_F(Collectables, HoweverAnAnimationEndsTheCollectDoesAndTapsComeBack) {
    Data("templates/test/Axe.json", R"({ "parts": ["ScriptedTool"] })");
    Start({"rock", "stump"});
    for (auto [seconds, fails] : {std::pair{1.f, false}, {1.f, true}}) {
        ScriptedTool::seconds = seconds;
        ScriptedTool::fails = fails;
        // The rock has 3 lives: this loop takes two, and the tool that ends at once takes the
        // last.
        Number(1)->Collect(true);
        RunFor(0.9);
        EXPECT_FALSE(MapOf(*Number(1)).IsClickable());
        RunFor(0.2);
        EXPECT_TRUE(MapOf(*Number(1)).IsClickable());
        EXPECT_EQ(Heard().back(), "2 timber at rock");
    }
    EXPECT_TRUE(TookOneError("The handle broke"));

    ScriptedTool::fails = false;
    Number(2)->Collect(true);
    Number(2)->Destroy();
    EXPECT_EQ(Heard().back(), "2 timber at stump");

    ScriptedTool::seconds = 0;
    Number(1)->Collect(true);
    Frames(2);
    EXPECT_FALSE(Number(1));
}

TEST_F(Collectables, WithoutToolAnimationsEachGarbagePlaysItsOwn) {
    Collectable("bush", "EntityGarbage", R"("livesMax": 2)", R"("ANIM": {})",
                R"("animator": { "controller": { "states": { "sway": { "clip": { "length": 3 } } } } })");
    Start({"bush", "bush"}, "");
    Number(2)->Collect(true);
    RunFor(1.5);
    EXPECT_TRUE(MapOf(*Number(1)).IsClickable());
    EXPECT_FALSE(MapOf(*Number(2)).IsClickable());
    // That is 2.6 seconds in all, so taps return before the 3-second clip would have run out.
    RunFor(1.1);
    EXPECT_TRUE(MapOf(*Number(2)).IsClickable());
    EXPECT_FALSE(Number(2)->CurrentAnimation());
}

TEST_F(Collectables, ATapBelowTheToolsLevelOrOnAFriendsFarmLeadsNowhere) {
    Start({"stump"}, Format(R"({0} { "use": "Interface" })", toolAnimations));
    MapOf(*Number(1)).OnSelectSecond.Add<&SeenTap>();
    // The axe needs level 3, so this tap brings up a message instead of reaching the handler.
    MapOf(*Number(1)).OnObjectSelect();
    EXPECT_TRUE(SoaringText::Instance()->IsActive());
    EXPECT_THAT(Heard(), IsEmpty());
    Me().SetLevel(3);
    MapOf(*Number(1)).OnObjectSelect();
    EXPECT_THAT(Heard(), ElementsAre("window"));

    // The tool is still at work when the player leaves. It must not appear on the friend's farm,
    // and the stump is gone on the return.
    Number(1)->Collect(true);
    VisitFriend();
    Frames(3);
    EXPECT_FALSE(IsAxeWorking());
    Heard();
    EXPECT_TRUE(Number(1)->OnTap(false));
    EXPECT_EQ(Number(1)->Collect(true), UnknownError);
    EXPECT_THAT(Heard(), IsEmpty());
    ReturnHome();
    EXPECT_FALSE(Number(1));
    EXPECT_EQ(Count("timber"), 2);
}

class Plants : public Collectables {
protected:
    Plants() {
        Collectable("vine", "EntityPlant", R"("livesMax": 2)",
                    R"("JOB": { "RecipeList": [ { "Item": { "apple": 2 }, "Time": 100 } ] })");
    }
    static EntityPlant& Vine() { return Find<EntityPlant>("vine"); }
    static void Pick() { ASSERT_TRUE(Vine().Jobs()->ClaimDrop({.one = true})); }
};

TEST_F(Plants, BearsItsLastFruitOfflineDiesAndIsRevived) {
    Start({});
    Create("vine");
    // A fruit round costs its life when it begins, not when it is picked: 2 become 1 here, and the
    // second round takes the last one.
    EXPECT_EQ(Vine().Lives(), 1);
    EXPECT_EQ(Vine().CurrentEntityState(), EntityState::PRODUCE);
    Pass(100);
    Pick();
    // One of the 2 apples is still waiting, so no round begins. The next Pick takes it and starts
    // the last round.
    EXPECT_FALSE(Vine().Jobs()->GotJob());
    Pick();
    EXPECT_EQ(Vine().Lives(), 0);
    EXPECT_EQ(Vine().Collect(true), UnknownError);

    Restart(5000);
    Pass(1);
    EXPECT_TRUE(Vine().GotDrop());
    EXPECT_FALSE(Vine().IsCollectable());
    Pick();
    Pick();
    EXPECT_EQ(Count("apple"), 4);
    Restart();
    EXPECT_TRUE(Vine().IsDead());
    EXPECT_EQ(Vine().CurrentEntityState(), EntityState::BROKEN);

    Ref<SceneObject> deadLook = Vine().ViewGameObject();
    Vine().SetLives(Vine().LivesMax());
    EXPECT_FALSE(deadLook);
    EXPECT_EQ(Vine().CurrentEntityState(), EntityState::PRODUCE);
    Restart();
    // The revival gave 2 lives and the new round took one. Loading must not charge another or add
    // a second job.
    EXPECT_EQ(Vine().Lives(), 1);
    EXPECT_EQ(Vine().Jobs()->GetJobs().size(), 1u);
}

TEST_F(Plants, GrowsOnAfterAClaimOfEverythingAndIsFelledOnceKilled) {
    Start({"vine"});
    Pass(100);
    Vine().Jobs()->ClaimDropAll({.onlyAll = true});
    EXPECT_TRUE(Vine().Jobs()->GotJob());

    Vine().ForceLivesRemove();
    EXPECT_EQ(Vine().CurrentEntityState(), EntityState::BROKEN);
    EXPECT_FALSE(Vine().CanCollect());
    Give("axe", 1);
    EXPECT_TRUE(Vine().CanCollect());
    EXPECT_EQ(Vine().Collect(false), Success);
    // Lives given back during the felling don't stop it.
    Vine().SetLives(2);
    RunFor(4.2);
    EXPECT_FALSE(Number(1));
}

TEST_F(Plants, WithoutARecipeItKeepsItsLives) {
    Collectable("weed", "EntityPlant", R"("livesMax": 2)", R"("JOB": {})");
    Start({"weed"});
    EXPECT_TRUE(TookOneError("Fruit for weed is not specified!"));
    EXPECT_EQ(Number(1)->Lives(), 2);
    EXPECT_EQ(Number(1)->CurrentEntityState(), EntityState::NONE);
}

class Morphing : public Collectables {
protected:
    Morphing() {
        Building("ornament", R"("Size": [1, 1, 1])");
        const std::string members = Format(R"({0} "target": "ornament")", dropsTimber);
        Collectable("block", "EntityMorphable", members);
        Collectable("mossy", "EntityMorphable", members, "", R"(
            "swipeCleanTarget": { "needPercent": 0.5, "targets": [
                { "collider": "#a" }, { "collider": "#b" }, { "collider": "#c" }, { "collider": "#d" } ] },
            "children": [ { "name": "a", "boxCollider": {} }, { "name": "b", "boxCollider": {} },
                          { "name": "c", "boxCollider": {} }, { "name": "d", "boxCollider": {} } ])");
    }
    // The position is the cell of number 1. A single entity means that the block is gone, and 2
    // timber that its drop was paid just once.
    static void ExpectOnlyTheOrnament() {
        ASSERT_EQ(Entities().GetEntities().size(), 1u);
        EXPECT_EQ(StandingAt({1.5f, 0, 0.5f}), &Find("ornament"));
        EXPECT_EQ(Count("timber"), 2);
    }
};

TEST_F(Morphing, ASaveInItsLastAnimationMorphsItOnceAtTheNextStart) {
    Start({"block"});
    Number(1)->Collect(true);
    RunFor(1);
    // The first start finishes the morph that the save cut short; the second loads the ornament
    // and must not morph or pay again.
    for (int starts = 0; starts < 2; ++starts) {
        Restart();
        ExpectOnlyTheOrnament();
    }
}

TEST_F(Morphing, ItMorphsWithoutAView) {
    Start({"block"});
    // Without a view no tool is waited for: three frames are enough, where the axe would take 4
    // seconds.
    Number(1)->ViewObjectDestroy();
    Number(1)->Collect(true);
    Frames(3);
    ExpectOnlyTheOrnament();
}

TEST_F(Morphing, ARubbedOneAsksNobodyAndMorphsAtOnce) {
    Start({"mossy"});
    // This veto would stop other collectables, but a rubbed one doesn't raise the question. The
    // axe is still required and spent.
    agrees = false;
    EXPECT_EQ(Number(1)->Collect(false), RequiredItemError);
    Give("axe", 1);
    EXPECT_EQ(Number(1)->Collect(false), Success);
    EXPECT_THAT(Heard(), ElementsAre("2 timber at mossy", "-1 axe at mossy"));
    ExpectOnlyTheOrnament();
}

TEST_F(Morphing, EnoughPartsOrThreeAttemptsMakeItClean) {
    Start({"mossy", "mossy"});
    auto& rubbed = *Number(1)->GetViewComponent<SwipeCleanTarget>();
    auto rub = [&](std::string_view way) {
        // A letter rubs the child of that name; '-' matches no child and so breaks a run of equal
        // letters.
        for (char part : way) rubbed.MakeSwap(rubbed.GetObject().FindChild(std::string(1, part)));
        return rubbed.CheckClean();
    };
    // The results fit three separate strokes for a part, with repeats in a row counted as one.
    // Here a gets two strokes. "dad" gives it the third and d two, and "-d" completes d. Then 2 of
    // 4 parts are clear, which meets needPercent 0.5.
    EXPECT_FALSE(rub("aaaa-aaa"));
    EXPECT_FALSE(rubbed.Targets()[0].IsCleared());
    EXPECT_FALSE(rub("dad"));
    EXPECT_FALSE(rubbed.Targets()[0].GetGameObject()->GetComponent<BoxCollider>()->IsEnabled());
    EXPECT_TRUE(rub("-d"));

    auto& dabbed = *Number(2)->GetViewComponent<SwipeCleanTarget>();
    // No part is touched here. An attempt ends when cleaning is switched off, and the third one is
    // enough by itself.
    for (bool isThird : {false, false, true}) {
        dabbed.SetIsCleaning(true);
        EXPECT_FALSE(dabbed.CheckClean());
        dabbed.SetIsCleaning(false);
        EXPECT_EQ(dabbed.CheckClean(), isThird);
    }
}
