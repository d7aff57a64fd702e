/*
 * Tests entities that stand in the way on the map: obstacles cleared in steps or lives, landmarks
 * that only say that they are locked, and units that a cutscene moves. Collecting changes the
 * state of an obstacle at once, while its look follows some time later, so the tests let time run
 * between the two checks. Restarts in between show that the tool, the look and the hidden state
 * can be rebuilt from the save.
 */
#include "economy/experience/PlayerExperience.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "entities/CollectablesTest.h"
#include "entities/collectables/EntityCollectableView.h"
#include "entities/collectables/EntityComplexCollectable.h"
#include "entities/repair/EntityLocked.h"
#include "presentation/switching/ModeSwitcher.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"
#include "state/items/ItemData.h"
#include "support/TestInterface.h"
#include "ui_widgets/messages/SoaringText.h"

using testing::HasSubstr;

namespace {

int lastSteps = 0;
void NoteLastStep(EntityComplexCollectable&) { ++lastSteps; }

class Obstacles : public CollectablesTest {
protected:
    Obstacles() {
        // The count is a global and outlives a test, so it starts from zero here.
        lastSteps = 0;
        EntityComplexCollectable::OnLastStep.Add<&NoteLastStep>();
    }
    // With a look for each step that is done.
    void Steps(std::string_view name, std::string_view members) {
        // Two steps give three looks, and the number of the mode equals the steps done: 0 at
        // first, 1 after the saw, 2 after the axe.
        Collectable(
            name, "EntityComplexCollectable",
            Format(
                R"("itemRequired": null, "ClearSteps": [{ "ItemRequired": ["saw"] }, { "ItemRequired": ["axe"] }], {0})",
                members),
            "",
            R"("modeSwitcher": { "ModeObjects": [{ "ModeName": "whole" }, { "ModeName": "half" }, { "ModeName": "rest" }] })");
    }
    static int Look() { return Number(1)->GetViewComponent<ModeSwitcher>()->Mode(); }
    // No tool becomes an empty name, so a comparison fails instead of reading through null.
    static std::string Tool() { return Number(1)->ItemRequired() ? Number(1)->ItemRequired()->Name() : ""; }
};

TEST_F(Obstacles, EachStepHasItsToolAndTheLookFollows) {
    Steps("giant", dropsTimber);
    StartOnMap(Placed({"giant"}));
    RunFor(2.1);
    Give("saw", 1);
    EXPECT_FALSE(MapOf(*Number(1)).IsDraggable());
    EXPECT_EQ(Number(1)->Collect(false), Success);
    EXPECT_EQ(Tool(), "axe");
    // There is no axe yet, so the second step is refused and the first stays done.
    EXPECT_EQ(Number(1)->Collect(false), RequiredItemError);
    // The look changes about 2 seconds after the step: not yet at 1.9, but by 2.1.
    RunFor(1.9);
    EXPECT_EQ(Look(), 0);
    RunFor(0.2);
    EXPECT_EQ(Look(), 1);

    Restart();
    RunFor(2.1);
    EXPECT_EQ(Tool(), "axe");
    EXPECT_EQ(Look(), 1);
    Give("axe", 1);
    EXPECT_EQ(Number(1)->Collect(false), Success);
    EXPECT_FALSE(Number(1));
    EXPECT_EQ(lastSteps, 1);
    RunFor(3);  // the change of its look finds nothing any more
    EXPECT_EQ(Count("timber"), 4);
    Restart();
    EXPECT_FALSE(Number(1));
}

TEST_F(Obstacles, AScriptUncoversOneAndLeadsItByRequests) {
    // Without the automatic advance, collecting counts the step but leaves the look, and in the
    // end the removal, to requests by StateChange().
    Steps("drift", R"("isForcedHidden": true, "AutoAdvanceStages": false)");
    StartOnMap(Placed({"drift"}));
    // Looked up again at each use, because a restart replaces the entities.
    auto drift = [] { return dynamic_cast<EntityComplexCollectable*>(Number(1)); };
    // The second round checks that being hidden is loaded again. A hidden one refuses to create
    // its view.
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(drift()->IsForcedHidden());
        EXPECT_FALSE(drift()->ViewObjectCreate());
        Restart();
    }
    drift()->SetForcedHidden(false);
    ASSERT_TRUE(drift()->ViewObject());

    // Passing true gets the step done with no saw in the inventory.
    EXPECT_EQ(drift()->Collect(true), Success);
    RunFor(3);
    EXPECT_EQ(Look(), 0) << "until the script asks for it";
    drift()->StateChange(EntityState::BUILD);
    RunFor(2.1);
    EXPECT_EQ(Look(), 1);
    Restart();
    ASSERT_TRUE(drift()->ViewObject());
    EXPECT_EQ(drift()->Lives(), 1);

    EXPECT_EQ(drift()->Collect(true), Success);
    Restart();
    ASSERT_TRUE(drift()) << "cleared, it still waits for the script";
    EXPECT_EQ(lastSteps, 1);
    RunFor(2.1);
    EXPECT_EQ(Look(), 2);
    // This request lets the cleared obstacle go: the last step is told a second time, and the
    // entity is removed.
    drift()->StateChange(EntityState::UPGRADE);
    EXPECT_EQ(lastSteps, 2);
    EXPECT_FALSE(drift());
}

TEST_F(Obstacles, ALookForEachLife) {
    Data("templates/test/Small.json", R"({ "parts": [] })");
    Data("templates/test/Big.json", R"({ "parts": [] })");
    // Three lives share two prefabs: with 3 and 2 lives left Big is shown, with 1 Small.
    EntityKind(
        "heap",
        R"({ "behaviour": { "is": "EntityGarbage", "livesMax": 3 }, "components": { "MAP": { "Size": [1, 1, 1] } },
        "prefab": { "parts": ["MapObject", { "is": "EntityCollectableView", "Prefabs": ["test/Small", "test/Big"] }] } })");
    StartOnMap(Placed({"heap"}));
    // The single child matters as much as the name: the earlier look has to be gone.
    auto shows = [](std::string_view name) {
        return Number(1)->ViewGameObject()->FindChild(name) && Number(1)->ViewGameObject()->Children().size() == 1;
    };
    EXPECT_TRUE(shows("Big"));
    for (const char* look : {"Big", "Small"}) {
        EXPECT_EQ(Number(1)->Collect(true), Success);
        RunFor(0.1);
        EXPECT_TRUE(shows(look));
    }
    SceneObject& portrait = Instantiate(*Kind("heap").Prefab());
    // A portrait has no entity to ask for its lives and shows the look of a full heap.
    portrait.GetComponent<EntityCollectableView>()->Init(nullptr, Kind("heap"));
    EXPECT_TRUE(portrait.FindChild("Big"));
}

TEST_F(Obstacles, ALandmarkOnlySaysThatItIsLockedAndIsNeverSaved) {
    for (std::string_view message : {"", R"("lockedMessage": "Closed")"})
        EntityKind(message.empty() ? "castle" : "shop", Format(R"({ "behaviour": { "is": "EntityLocked", {0} },
            "prefab": "world/Standing", "components": { "MAP": { "Size": [1, 1, 1] } } })",
                                                               message));
    StartOnMap(TestInterface::Alone("", "", R"({ "use": "ui/FloatingMessage" })"));
    auto& castle = Create<EntityLocked>("castle");
    Create("shop", {3, 0, 3});
    EXPECT_FALSE(MapOf(castle).IsDraggable());
    EXPECT_TRUE(castle.OnTap(true));
    // With no message of its own the castle names a level one above the highest, which can't be
    // reached.
    EXPECT_THAT(TextOf("FloatingMessage"), HasSubstr(ToText(PlayerExperience::Maxlevel() + 1)));
    Find<EntityLocked>("shop").OnTap(true);
    EXPECT_EQ(TextOf("FloatingMessage"), "Closed");
    EXPECT_EQ(SavedSection("en").GetArray("e").Count(), 0u);
}

TEST_F(Obstacles, CutscenesMoveAMaskAndASubmarine) {
    constexpr const char* kinds[] = {"EntityCameraMask", "EntitySubmarine"};
    for (const char* kind : kinds)
        EntityKind(kind, Format(R"({ "behaviour": "{0}", "prefab": { "townUnit": { "Speed": 3 } } })", kind));
    StartOnMap();
    for (const char* kind : kinds) {
        EntityBase& moved = Create(kind);
        auto& script = Build<Tutorial>(
            Format(R"({ "tutorial": { "SavegameKey": "{0}" }, "children": [ { "tutorialActionPause": {} },
            { "tutorialActionMove": { "Target": [3, 0, 0] } }, { "tutorialActionPause": {} } ] })",
                   kind));
        script.Begin();
        // The first pause holds the script until the target is set. Completing it lets the move
        // begin.
        script.Targets() = {&moved};
        script.CurrentStage()->Complete();
        // The move is over when the script reaches its last pause. Arriving within 0.3 of the
        // target is enough.
        EXPECT_TRUE(RunUntil([&] { return script.CurrentStage() == script.Stages.back(); })) << kind;
        EXPECT_LT(glm::distance(moved.Position(), Vector3(3, 0, 0)), 0.3f);
    }
}

}
