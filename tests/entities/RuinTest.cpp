/*
 * Checks buildings that stand as ruins until a repair is paid for, and buildings that stay locked
 * until their owner qualifies. A fixture declares an entity kind as JSON, starts the game, creates
 * the entity at Plot, then taps it, waits, restarts or visits a friend. Paying starts a timed job,
 * the finished job leaves a complete tent, and a tap on that tent ends the repair. Handlers on
 * static events count into globals that the tests read back.
 */
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "entities/RepairTest.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/repair/EntityRepairable.h"
#include "entities/repair/EntityUnlockable.h"
#include "entities/repair/EntityZoneHider.h"
#include "entities/repair/SetIconAsSprite.h"
#include "presentation/switching/ModeSwitcher.h"
#include "world/areas/AreaManager.h"

namespace {

// Global because the handlers are lambdas passed as template arguments, which cannot capture a
// fixture's members.
int repairs = 0, secondStage = 0, areaPrompts = 0;

int LookOf(const EntityBase& entity) { return entity.GetViewComponent<ModeSwitcher>()->Mode(); }

class Ruins : public RepairTest {
protected:
    Ruins() {
        EntityRepairable::OnEntityRepaired.Add<[] { ++repairs; }>();
    }

    // The second recipe is the repair: it costs 60 coins and 2 planks and yields 7 experience, and
    // the caller's text adds its Time or Level. Without a behaviour text that object ends in a
    // comma, so the reader has to accept one.
    void Ruin(std::string_view name, std::string_view recipe, std::string_view behaviour = "") {
        EntityKind(name, Format(R"({ "prefab": "repair/ClockTower", "behaviour": { "is": "EntityRepairable", {0} },
            "components": { "MAP": { "Size": [2, 2, 2] }, "JOB": { "RecipeList": [ { "Item": "plank" },
                { "Item": { "experience": 7 }, "Components": { "coins": 60, "plank": 2 }, {1} } ] } } })",
                                behaviour, recipe));
    }
    void StartWithMill(std::string_view recipe = R"("Time": 100)", std::string_view behaviour = "") {
        Ruin("mill", recipe, behaviour);
        Start();
        Give("plank", 2);
        Create("mill", Plot);
    }

    // Looked up on each call, because a reference kept across a restart or a visit may no longer
    // be valid.
    static EntityRepairable& Mill() { return Find<EntityRepairable>("mill"); }
    // Null when no tent stands, so callers also use it as a condition.
    static TentViewController* Tent() { return Mill().GetViewComponent<TentViewController>(); }
    // One payment of 60 out of 100 coins leaves 40, and a second reward would make 14 experience
    // instead of 7. The ASSERT returns from this helper only, so the calling test goes on after
    // it.
    static void ExpectWholeAndPaidOnce() {
        ASSERT_TRUE(Mill().IsRepaired() && !Mill().IsRepairing() && !Tent());
        EXPECT_EQ(LookOf(Mill()), 1);
        EXPECT_EQ(StandingAt(Plot - 0.5f), &Mill());
        EXPECT_TRUE(ViewOf(Mill()).IsClickable());
        EXPECT_EQ(Count("coins"), 40);
        EXPECT_EQ(Count("experience"), 7);
        // A test may call this helper twice, and the earlier tap must not be counted again.
        secondStage = 0;
        MapOf(Mill()).OnSelectSecond.Add<[] { ++secondStage; }>();
        TapOn(Mill());
        EXPECT_EQ(secondStage, 1);
    }
};

TEST_F(Ruins, ATapIsRefusedForComingSoonThenTheAreaThenQuestsThenTheLevel) {
    const std::string_view quest = R"("RepairedRequired": { "QuestsComplete": ["bread"] })";
    Ruin("castle", R"("Level": 21)", quest);
    Ruin("mill", R"("Level": 3, "Time": 9)", quest);
    Start(
        R"({ "name": "areas", "areaManager": { "allAreas": ["#plot"], "areas": ["#plot"] }, "children": [ { "name": "plot",
        "position": [4, 0, 4], "area": { "index": 0, "Size": [8, 1, 8], "Level": 5, "EnabledForClick": true } } ] },)");
    AreaManager::OnAreaSelected.Add<[] { ++areaPrompts; }>();
    EXPECT_EQ(TapOn(Create("castle", {2, 0, 2})), "Coming soon!");
    EXPECT_EQ(areaPrompts, 0);

    // The recipe asks for level 3 and the area for 5, so the 5 shows that the area answered.
    EXPECT_THAT(TapOn(Create("mill", Plot)), testing::EndsWith("Reach level 5 first"));
    EXPECT_EQ(areaPrompts, 1);
    EXPECT_EQ(Mill().Level(), 19);
    AreaManager::GetArea(0)->SetUnlocked(true);
    EXPECT_EQ(TapOn(Mill()), "You need the quest “Bread” first");
    Quests().MarkComplete(Quest("bread"));
    // Level 4 satisfies the recipe's 3, yet the area's 5 still holds the repair back after
    // unlocking.
    Me().SetLevel(4);
    EXPECT_THAT(TapOn(Mill()), testing::EndsWith("Reach level 5 first"));
    EXPECT_TRUE(dialog.empty());

    Me().SetLevel(5);
    EXPECT_EQ(TapOn(Mill()), "");
    // No planks were given, so a dialog opens instead of a repair. Its video button offers one
    // plank, though the recipe takes two.
    ASSERT_TRUE(InDialog<GUIController::ButtonVideo>());
    EXPECT_EQ(InDialog<GUIController::ButtonVideo>()->Item.Id(), ItemId("plank"));
    EXPECT_EQ(InDialog<GUIController::ButtonVideo>()->Item.Count(), 1);
}

TEST_F(Ruins, EveryStateSurvivesARestartAndNothingIsPaidTwice) {
    StartWithMill();
    Restart();
    EXPECT_EQ(LookOf(Mill()), 0);
    // An untouched ruin writes no "r" key, so a record without it has to load as not repaired.
    EXPECT_FALSE(Mill().JSONData().Has("r"));
    TapOn(Mill());
    // Copied so that it can run twice, like a double click, even if the first run closes the
    // dialog. Only one payment may follow.
    const Callback<> repair = InDialog<GUIController::ButtonBlue>()->Action;
    repair();
    repair();

    // 50 of the 100 pass while the game is closed, so the tent is up but not complete. The next 60
    // make 110 and finish the job.
    Restart(50);
    ASSERT_TRUE(Tent());
    EXPECT_FALSE(Tent()->IsComplete());
    EXPECT_EQ(Tent()->Size(), Vector3(2));
    Restart(60);
    Pass(1);
    EXPECT_TRUE(Tent()->IsComplete());
    Restart();
    EXPECT_TRUE(Tent()->IsComplete());

    // The tap starts the opening, during which the view takes no taps and no repair is reported
    // yet. A restart at this point must not lose the repair.
    TapOn(Mill());
    EXPECT_FALSE(ViewOf(Mill()).IsClickable());
    EXPECT_EQ(repairs, 0);
    Restart();
    ExpectWholeAndPaidOnce();
    Restart();
    ExpectWholeAndPaidOnce();
    // The event came twice across the two restarts while coins and experience stayed put, so a
    // handler must not take it for a payment.
    EXPECT_EQ(repairs, 2);
}

TEST_F(Ruins, ATentThatLosesItsViewWhileItOpensStillEndsTheRepair) {
    StartWithMill();
    Mill().TryRepair(false);
    Pass(100);
    TapOn(Mill());
    // This removes the tent in the middle of its opening, so the repair has to end without the
    // view.
    Mill().ViewObjectDestroy();
    RunFor(2);
    ExpectWholeAndPaidOnce();
    EXPECT_EQ(repairs, 1);
}

TEST_F(Ruins, WithoutATimeItIsWholeAtOnce) {
    StartWithMill(R"("Time": 0)");
    EXPECT_TRUE(Mill().TryRepair(false));
    ExpectWholeAndPaidOnce();
}

TEST_F(Ruins, WithoutATentItEndsByItselfButNotOnAFriendsFarm) {
    StartWithMill(R"("Time": 100)", R"("UseTent": false)");
    VisitTwin();
    EXPECT_FALSE(Mill().TryRepair(true));
    ReturnHome();
    Mill().TryRepair(false);
    // The visit outlasts the job, 101 against 100, but the mill on the friend's farm stays a ruin.
    // The player's own is whole after the return, with no tap needed.
    VisitTwin();
    Pass(101);
    EXPECT_FALSE(Mill().IsRepaired());
    ReturnHome();
    Pass(1);
    ExpectWholeAndPaidOnce();
    EXPECT_EQ(repairs, 1);
}

TEST_F(Ruins, AnOldOrContradictoryRecordLoadsAsSomethingThatCanGoOn) {
    StartWithMill();
    // A finished job's product waiting in the queue, with no "r" or "rp" beside it. It has to load
    // as a complete tent.
    const std::string product = Format(R"("cm": { "JOB": { "dr": [{ "i": {0} }] } })", Item::ExperienceID());
    // Each case holds the record, whether the mill loads as repaired, and whether a complete tent
    // stands. Values of the wrong type count as absent, and "r": true wins over both "rp" and a
    // waiting product.
    const std::tuple<std::string, bool, bool> cases[] = {{product, false, true},
                                                         {R"("r": "x", "rp": [])", false, false},
                                                         {R"("r": true, "rp": true, )" + product, true, false}};
    for (auto& [record, repaired, repairing] : cases) {
        LoadEntities(Format(R"({ "e": [{ "eId": 5, "sId": {0}, {1} }] })", Kind("mill").id, record));
        EXPECT_EQ(Mill().IsRepaired(), repaired) << record;
        EXPECT_EQ(Tent() && Tent()->IsComplete(), repairing) << record;
    }
}

class LockedBuildings : public RepairTest {
protected:
    void StartWithHall(std::string_view behaviour) {
        EntityKind("hall", Format(R"({ "prefab": "repair/Manor", "behaviour": { "is": "EntityUnlockable", {0} },
            "components": { "MAP": { "Size": [2, 2, 2] } } })",
                                  behaviour));
        Start();
        Create("hall", Plot);
        // Added after Create, so reports made while the hall is being created are not counted.
        EntityUnlockable::OnEntityRepaired.Add<[] { ++repairs; }>();
    }
    static EntityUnlockable& Hall() { return Find<EntityUnlockable>("hall"); }
};

TEST_F(LockedBuildings, OneTellsWhatIsMissingAndOpensOnceForGood) {
    StartWithHall(R"("RequiredLevel": 3, "QuestsComplete": ["bread"], "QuestsStarted": ["milk"])");
    EXPECT_THAT(TapOn(Hall()), testing::EndsWith("Reach level 3 first"));
    Me().SetLevel(3);
    EXPECT_EQ(TapOn(Hall()), "You need the quest “Bread” first");
    Quests().QuestBegin(Quest("bread"));
    Quests().MarkComplete(Quest("bread"));
    Restart();
    EXPECT_EQ(TapOn(Hall()), "You need the quest “Milk” first");
    EXPECT_EQ(LookOf(Hall()), 0);

    // Beginning the quest is enough: the look changes without a tap.
    Quests().QuestBegin(Quest("milk"));
    EXPECT_EQ(LookOf(Hall()), 1);
    Restart();
    // A completed quest must still satisfy "QuestsStarted", and neither the restart nor the new
    // level may report the opening a second time.
    Quests().MarkComplete(Quest("milk"));
    Me().SetLevel(4);
    EXPECT_FALSE(Hall().LockedMessage(true));
    EXPECT_EQ(LookOf(Hall()), 1);
    EXPECT_EQ(repairs, 1);
}

TEST_F(LockedBuildings, AHiddenOneAppearsAtItsOwnersLevel) {
    StartWithHall(R"("RequiredLevel": 3, "HideIfUnavailable": true)");
    Me().Save();
    // Taken before the level rises, so it describes an owner below level 3.
    const ProfileDictionary beginner = Player::GetLastLoadedProfile();
    EXPECT_FALSE(Hall().ViewObject());
    Me().SetLevel(3);
    EXPECT_EQ(StandingAt(Plot - 0.5f), &Hall());

    VisitFriend(beginner);
    // Level 4 is the visitor's, not the owner's, so the friend's hall stays hidden.
    Me().SetLevel(4);
    EXPECT_FALSE(Hall().ViewObject());
    EXPECT_EQ(repairs, 1);
}

using SmallBehaviours = RepairTest;

TEST_F(SmallBehaviours, ATemporaryEntityIsNotSavedAndAZoneHiderTakesNoTaps) {
    EntityKind("ghost", R"({ "behaviour": "EntityTemporary" })");
    EntityKind("fog", R"({ "behaviour": "EntityZoneHider", "prefab": "village/oak",
        "components": { "MAP": { "Size": [1, 1, 1] } } })");
    Start();
    Create("ghost");
    Ref<EntityZoneHider> fog = &Create<EntityZoneHider>("fog");
    EXPECT_FALSE(ViewOf(*fog).IsClickable());
    fog->Suicide(false);
    // The ghost is left out of the save, and the fog is still in it because Suicide(false) does
    // not remove it.
    EXPECT_EQ(SavedSection("en").GetArray("e").Count(), 1u);
    fog->Suicide(true);
    EXPECT_FALSE(fog);
}

TEST_F(SmallBehaviours, ASignOnAConstructionSiteShowsTheBuildingToCome) {
    Start();
    auto& sign = Build<SetIconAsSprite>(R"({ "spriteRenderer": {}, "setIconAsSprite": { "TargetImage": "#" } })");
    sign.Init(EntityBuilder::CreateStatic(Kind("fountain"), Plot, true), *EntityBuilder::GetDatabaseEntry());
    EXPECT_EQ(sign.TargetImage->GetSprite(), Kind("fountain").icon.Get());
}

}
