/*
 * Plays scripts of action steps on huts, widgets, ovens and the player's items, and looks at what
 * the steps leave behind. Try starts the given steps on entity and object targets; the tests then
 * let time pass, stop the script or reload the game. Much of it concerns lifetime: a destruction
 * once begun outlasts its script, while spawned objects and blocks end with it. Handlers of global
 * events are captureless lambdas here, so what they record is kept in static variables.
 */
#include "ScriptTest.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "presentation/effects/Effects.h"
#include "state/entities/IEntityHidden.h"
#include "ui/bars/UIExpSlider.h"

// Keeps the hidden flag in a plain bool, so that a test can read back what the EntityDailyToggle
// step has set.
class Burrower : public EntityBase, public IEntityHidden {
    OBJECT(Burrower, EntityBase)
public:
    bool IsForcedHidden() const override { return isHidden; }
    void SetForcedHidden(bool value) override { isHidden = value; }

private:
    bool isHidden = false;
};
FIELDS(Burrower)

namespace {

class ActionSteps : public ScriptTest {
protected:
    void SetUp() override {
        Data("settings/PlayerExperience.json",
             R"({ "levels": [ { "Level": 1 }, { "Level": 4, "experienceExpression": 10.4 } ] })");
        Data("templates/crate.json", "{}");
        for (const char* item : {"plum", "tart", "lard"}) ItemKind(item);
        // The text closes the brace of the part before it and leaves JOB open, because Building
        // puts its own braces around it.
        Building(
            "oven",
            R"("Size": [2, 2, 3]}, "JOB": { "queueSlotsBasic": 2, "RecipeList": [ { "Item": "tart", "Time": 60 } ])");
        EntityKind("burrower", R"({ "behaviour": "Burrower" })");
        ScriptTest::SetUp();
    }

    static Vector3 PlaceOf(const EntityBase& entity) { return entity.ViewObjectWorldPosition(); }
};

TEST_F(ActionSteps, TargetsAreDestroyedAfterTheirSquashWhateverBecomesOfTheScript) {
    SceneObject& crate = Build(R"({ "name": "crate" })");
    Ref<SceneObject> knob = &WidgetAt("knob"), box = &crate;
    const std::string plain = R"("UseAnimation": false)", all = R"("FirstTargetOnly": false)";

    // By default a step takes a single target: the null is passed over, a goes, and b and the
    // objects stay.
    Try({Action("Destroy", plain)}, {nullptr, a, b}, {knob, box});
    Frames();
    EXPECT_TRUE(!a && b && box) << "The first entity that exists";
    // Waiting keeps the step open while b is squashed. At 0.3 s it is still open and b is wider
    // than 1.05; by 0.7 s the step is through and b is gone.
    Try({Action("Destroy", R"("WaitForAnimation": true)")}, {b, c}, {box});
    RunFor(0.3);
    EXPECT_FALSE(IsThrough());
    EXPECT_GT(b->ViewGameObject()->LocalScale().x, 1.05f);
    EXPECT_TRUE(RunUntil([&] { return IsThrough(); }, 0.4));
    EXPECT_TRUE(!b && c);

    static int puffs = 0;
    Effects::OnEffectRequested.Add<[] { ++puffs; }>();
    Try({Action("Destroy", all + R"(, "UsePuffEffect": true)")}, {c}, {knob, box});
    EXPECT_TRUE(IsThrough());
    // Emptying the targets and stopping the script must not spare what is already doomed: c and
    // the box still exist at 0.5 s and are gone at 1 s. The two puffs are theirs.
    script->Targets().clear();
    script->Stop();
    RunFor(0.5);
    EXPECT_TRUE(c && box);
    RunFor(0.5);
    EXPECT_TRUE(!c && !box && knob) << "Widgets are spared";
    EXPECT_EQ(puffs, 2);

    Ref<EntityBase> kept = &Create("hut"), hidden = &Create("hut");
    // Without a view there is nothing to squash. The step must still take hidden, its first
    // target, and not turn the animation on kept instead.
    hidden->ViewObjectDestroy();
    Try({Action("Destroy")}, {hidden, kept});
    RunFor(0.3);
    EXPECT_EQ(kept->ViewGameObject()->LocalScale().x, 1) << "Only what goes is squashed";
    RunFor(0.7);
    EXPECT_TRUE(!hidden && kept);

    Try({Action("Destroy")}, {kept});
    script->Destroy();
    RunFor(1);
    EXPECT_FALSE(kept);
}

// Count is the number wanted in the world. Two huts exist, so asking for 3 creates one, and the
// old ones are moved, broken and chosen along with it. Asking for 1 afterwards creates none and
// still chooses all three.
TEST_F(ActionSteps, SpawnedEntitiesMakeUpTheNumberAndObjectsGoWithTheScript) {
    auto spawn = [](std::string_view kind, int count, std::string_view more = "") {
        return Action("Spawn",
                      Format(R"("Entity": "{0}", "Count": {1}, "Position": [12, 0, 12], "SetTarget": true, {2})", kind,
                             count, more));
    };
    Try({spawn("hut", 3, R"("SetState": true, "State": "BROKEN")")}, {c});
    ASSERT_EQ(script->Targets().size(), 3u);
    EXPECT_EQ(script->Targets()[1], a);
    for (const EntityBase* hut : script->Targets()) {
        EXPECT_TRUE(SamePosition(PlaceOf(*hut), {12, 0, 12}));
        EXPECT_TRUE(hut->CurrentEntityState() == EntityState::BROKEN && hut->ViewObject());
    }
    Try({spawn("hut", 1)});
    EXPECT_EQ(Entities().CountOf(&Kind("hut")), 3);
    EXPECT_EQ(script->Targets().size(), 3u);

    const std::string crates = Action(
        "Spawn",
        R"("SpawnType": "SceneObject", "Object": "crate", "Count": 2, "Position": [3, 0, 4], "SetTarget": true)");
    // Both ways of ending a script must clean up. The list of targets is copied before the end,
    // and the search covers the scenes themselves, so a crate that is no longer a target would be
    // found as well.
    for (void (Tutorial::*end)() : {&Tutorial::Stop, &Tutorial::Break}) {
        Try({crates, crates}, {a});
        const UITargetList made = script->UITargets();
        EXPECT_EQ(Chosen(), "|crate|crate");
        EXPECT_TRUE(SamePosition(made.at(1)->Position(), {3, 0, 4}));
        EXPECT_TRUE(Scenes::FindInAnyScene("crate"));
        (*script.*end)();
        Frames();
        EXPECT_FALSE(Scenes::FindInAnyScene("crate"));
    }
    // A reload ends the script too, and its crates are not brought back from the save.
    Try({crates});
    SaveAndReload();
    EXPECT_FALSE(Scenes::FindInAnyScene("crate"));
}

TEST_F(ActionSteps, ABlockHoldsOverOtherWishesUntilItsScriptIsOver) {
    auto block = [](std::string_view mode) { return Action("BlockEntity", Format(R"("BlockMode": "{0}")", mode)); };
    Create("spirit");
    // This wish makes b unclickable before any script runs. Unblock below overrules it for a
    // while, and Clear lets it count again, so b turns clickable and then unclickable.
    MapOf(*b).IsClickableSet(&Me(), false, 24);
    Try({block("Block")}, {&Find("spirit"), a});
    // Run puts the second script into script, so the first needs a reference of its own. The block
    // on a belongs to it and holds past the other's Clear until Break.
    Tutorial& first = *script;
    EXPECT_FALSE(MapOf(*a).IsClickable());
    Run({Huts, block("Unblock"), Pause, block("Clear"), Pause}, "second");
    EXPECT_TRUE(MapOf(*b).IsClickable());
    GoOn();
    EXPECT_FALSE(MapOf(*b).IsClickable() || MapOf(*a).IsClickable());
    first.Break();
    EXPECT_TRUE(MapOf(*a).IsClickable());
    Try({block("Block")}, {a});
    SaveAndReload();
    EXPECT_TRUE(MapOf(Find("hut")).IsClickable());
}

TEST_F(ActionSteps, EntitiesAreMovedHiddenAndPutIntoAState) {
    auto move = [](std::string_view more) {
        return Action("SetPosition", R"("Position": [2, 0, 1], )" + std::string(more));
    };
    const std::string beside = R"("FirstEntityAsRoot": true)";
    // With several targets the first is the root and b is placed relative to it: [4, 0, 0] + [2,
    // 0, 1] = [6, 0, 1]. When a is the single target, it goes to [2, 0, 1] itself.
    Try({move(beside)}, {a, nullptr, b});
    EXPECT_TRUE(SamePosition(PlaceOf(*a), {4, 0, 0}) && SamePosition(PlaceOf(*b), {6, 0, 1}));
    EXPECT_EQ(StandingAt({6, 0, 1}), b) << "The ground knows of it";
    Try({move(beside)}, {a});
    EXPECT_TRUE(SamePosition(PlaceOf(*a), {2, 0, 1}));

    std::set<float> places;
    for (int run = 0; run < 20; ++run) {
        // RandomOffset is the whole width of the range, so 4 means at most 2 to either side, and
        // an axis with 0 stays exact. More than 15 different places in 20 runs show that each run
        // draws anew.
        Try({move(R"("RandomOffset": [4, 0, 0])")}, {a});
        const Vector3 offset = PlaceOf(*a) - Vector3(2, 0, 1);
        EXPECT_TRUE(std::abs(offset.x) <= 2 && offset.y == 0 && offset.z == 0);
        places.insert(offset.x);
    }
    EXPECT_GT(places.size(), 15u);

    auto& burrower = Create<Burrower>("burrower");
    for (const char* hidden : {"true", "false"}) {
        Try({Action("EntityDailyToggle", Format(R"("IsHidden": {0})", hidden)),
             Action("ChangeState", R"("NewState": "AWAY")")},
            {a, &burrower});
        EXPECT_EQ(burrower.IsForcedHidden(), hidden == std::string("true"));
        EXPECT_EQ(burrower.CurrentEntityState(), EntityState::AWAY);
        EXPECT_TRUE(IsThrough());
    }
}

TEST_F(ActionSteps, ItemsAreAddedSetAndTaken) {
    auto give = [](std::string_view mode, std::string_view items, std::string_view display = "Normal") {
        // In {{1}} the inner braces belong to the placeholder, and the outer ones remain as the
        // JSON object.
        return Action("GiveItem", Format(R"("mode": "{0}", "Items": {{1}}, "Display": "{2}")", mode, items, display));
    };
    static std::vector<std::string> shown;
    PlayerItems::ItemUpdatedEventEndGlobal
        .Add<[](Player&, int id, double change, SceneObject* source, DisplayType, bool) {
            shown.push_back(Format("{0} {1} {2}", Item(id, 0).Name(), change, source ? source->Name() : "-"));
        }>();
    // Set reports the difference: plums go from 10 to 4 as -6, and the tarts, already 2, report
    // nothing. Remove takes no more than there is, so 50 lard become -12. The hidden removal isn't
    // reported but still counts, which leaves 4 - 1 - 1 = 2 plums.
    Try({give("Add", R"("plum": 10, "tart": 2)"), give("Set", R"("plum": 4, "tart": 2, "lard": 12)"),
         give("Remove", R"("plum": 1, "lard": 50)"), give("Remove", R"("plum": 1)", "Hidden")},
        {a});
    EXPECT_THAT(shown,
                testing::ElementsAre("plum 10 A", "tart 2 A", "plum -6 A", "lard 12 A", "plum -1 A", "lard -12 A"));
    EXPECT_EQ(Count("plum"), 2);
    shown.clear();
    // Without its view a can't be the source of the gift, so the first object that exists stands
    // in for it. The step without items at the end must pass without a report.
    a->ViewObjectDestroy();
    Try({give("Add", R"("plum": 1)")}, {a}, {nullptr, &WidgetAt("knob")});
    b->GetBubbleNode();
    Try({Action("GiveItem", R"("Items": { "plum": 1 }, "FromBubble": true)")}, {b});
    Try({Action("GiveItem")});
    EXPECT_THAT(shown, testing::ElementsAre("plum 1 knob", "plum 1 bubble node"));
}

TEST_F(ActionSteps, ExperienceIsGivenUpToTheMark) {
    auto give = [](std::string_view type, int value, const char* waits = "false") {
        return Action("GiveExp", Format(R"("GiveType": "{0}", "GiveExp": {1}, "Level": 4, "WaitForAnim": {2})", type,
                                        value, waits));
    };
    using Case = std::tuple<const char*, int, int, double>;
    // Each case starts from what the one before it left. A mark already passed, such as 40 percent
    // with 50 held or 10 with 60 held, takes nothing away. Level 1 needs 100, so 50 percent are
    // 50. The fractional 10.4 of level 4 leaves 1 over on reaching level 5, where the whole
    // numbers leave 0.
    for (const auto& [type, value, level, held] : {Case{"ExactValue", 30, 1, 30},
                                                   {"ToPercentage", 50, 1, 50},
                                                   {"ToPercentage", 40, 1, 50},
                                                   {"ToExactValue", 60, 1, 60},
                                                   {"ToExactValue", 10, 1, 60},
                                                   {"ToNextLevel", 0, 2, 0},
                                                   {"ToLevel", 0, 4, 0},
                                                   {"ToNextLevel", 0, 5, 1}}) {
        Try({give(type, value)});
        EXPECT_TRUE(IsThrough());
        EXPECT_EQ(Me().Level(), level) << type << value;
        EXPECT_EQ(Count("experience"), held) << type << value;
    }
    // A gift of 0 is passed at once, although it is told to wait. The second step, at index 2
    // because Try's steps count from 1, stays until the end of the slider's animation is raised by
    // hand.
    Try({give("ExactValue", 0, "true"), give("ExactValue", 1, "true")});
    EXPECT_EQ(script->StageIndex(), 2);
    UIExpSlider::OnAnimationEnd();
    EXPECT_TRUE(IsThrough());
}

TEST_F(ActionSteps, JobsAreAddedAndFinishedButNoMoreThanThereWere) {
    EntityBase &oven = Create("oven", {10, 0, 10}), &other = Create("oven", {-10, 0, 10});
    auto add = [](std::string_view item, std::string_view more = "") {
        return Action("JobAdd", Format(R"("Job": "{0}", {1})", item, more));
    };
    Try({add("tart")}, {a, &oven, nullptr});
    EXPECT_TRUE(!Jobs(oven).GotJob() && Jobs(oven).DropCount() == 1);
    // The first oven still holds its finished tart and so doesn't count as free; the job goes to
    // the other one.
    Try({add("tart", R"("InstantFinished": false)")}, {&oven, &other});
    EXPECT_TRUE(!Jobs(oven).GotJob() && Jobs(other).GotJob()) << "Only a free one gets a job";
    Try({add("tart")}, {&other});
    EXPECT_TRUE(!Jobs(other).GotJob() && Jobs(other).DropCount() == 1) << "What it made before is finished";

    // Nothing in the recipe list makes lard, so the job is refused by both ovens with two errors
    // each. The step must complete all the same, or the script would hang.
    Try({add("lard", R"("FreeOnly": false)")}, {&oven, &other});
    EXPECT_TRUE(IsThrough());
    const auto errors = TakeErrors();
    ASSERT_EQ(errors.size(), 4u) << "The queue's own, and the step's";
    EXPECT_THAT(errors[1], testing::HasSubstr("Error adding job for object oven at "));
    EXPECT_THAT(errors[1], testing::HasSubstr("Full list: oven, oven"));

    // Every finished job queues the next one, so finishing until the queue is empty would never
    // end. The step finishes what was there when it began and leaves the newcomer.
    ComponentJobQueueData::OnGlobalProduceFinish
        .Add<[](ComponentJobQueueData& queue, EntityJob&) { queue.AddJob(Stack("tart", 1).Data()); }>();
    Jobs(oven).AddJob(Stack("tart", 1).Data());
    Try({Action("JobComplete", R"("CollectDrop": true)"), Action("PartialSpeedup")}, {&oven});
    EXPECT_TRUE(IsThrough());
    EXPECT_TRUE(Jobs(oven).GotJob() && !Jobs(oven).GotDrop());
    EXPECT_EQ(Count("tart"), 1);
}

}
