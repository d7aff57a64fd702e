/*
 * Checks scripts that act on the farm itself: a present that is spawned, tapped and paid out once,
 * an offer that hides behind windows, a pointer at a recipe, and the packing of buildings. Lessons
 * and a kind of entity are given as JSON before Launch, and shorter scripts are built and begun on
 * the spot. LeaveFor stands between the steps, so what is checked has to survive saving and
 * loading. Entities are therefore looked up by name again after it.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "economy/experience/PlayerExperience.h"
#include "economy/production/ComponentJobQueueData.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorial.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemDatabase.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"
#include "support/WorldTouches.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "world/objects/ComponentMapObjectData.h"

namespace {

// Somebody has left the player a present. Until it is open the farm is saved as usual, and who leaves finds it again.
constexpr const char* Lesson = R"({
  "tutorial": { "SavegameKey": "present", "AutoStart": "Once" },
  "children": [
    { "name": "level", "tutorialParallel": { "AnyIsFine": true }, "children": [
      { "name": "left", "tutorialPrefab": {}, "children": [
        { "name": "lies", "tutorialConditionEntityGot": { "Entity": "wrapped_present" } },
      ] },
      { "name": "beyond", "tutorialPrefab": {}, "children": [
        { "name": "passed", "tutorialConditionGotExpPercent": { "level": 6, "percent": 1000 } },
        { "name": "leave", "tutorialActionGoTo": { "Target": "#over" } },
      ] },
      { "name": "reached", "tutorialPrefab": {}, "children": [
        { "name": "six", "tutorialConditionOnLevel": { "Level": 6 } },
      ] },
    ] },
    { "name": "calm", "use": "tutorials/Invitation" },
    { "name": "onlyPresent", "tutorialActionCtrl": {} },
    { "name": "appear", "tutorialActionSpawn": { "SetTarget": true, "Entity": "wrapped_present", "Position": [3.5, 0, -16.5] } },
    { "name": "toPresent", "tutorialActionCameraMove": { "WaitForAnimation": true } },
    { "name": "atPresent", "tutorialActionArrow": { "Side": [0, 1.6, 0] } },
    { "name": "tap", "tutorialStageClickEntity": { "HighPriority": true } },
    { "name": "noArrow", "tutorialActionArrow": { "ArrowMode": "Hide" } },
    { "name": "open", "tutorialActionDestroy": { "WaitForAnimation": true, "UsePuffEffect": true } },
    { "name": "counts", "tutorialActionConditionsEnd": {} },
    { "name": "place", "tutorialActionSpawn": { "SpawnType": "SceneObject", "SetTarget": true, "Object": "lessons/Place", "Position": [3.5, 0, -16.5] } },
    { "name": "goods", "tutorialActionGiveItem": { "Items": [{ "item": "timber", "count": 2 }, { "item": "coins", "count": 150 }] } },
    { "name": "experience", "tutorialActionGiveExp": { "GiveType": "ExactValue", "GiveExp": 25, "WaitForAnim": false } },
    { "name": "over", "tutorialActionClearTarget": {} },
  ],
})";
// The kind that the lesson spawns. Its box is 1 high and centred at 0.5, so it stands on the
// ground and can be tapped over its whole height. It can't be dragged away from the place where
// the script put it.
constexpr const char* WrappedPresent = R"({
  "id": 6600, "icon": "haystack",
  "prefab": { "use": "village/Building", "set": { "picture/SpriteRenderer.sprite": "haystack" },
    "boxCollider": { "size": [1, 1, 1], "center": [0, 0.5, 0] } },
  "components": { "MAP": { "Size": [1, 1, 1], "Draggable": false } },
})";

class ScriptedPlay : public PlayTest {
protected:
    // Null as long as no present lies in the farm.
    static EntityBase* Present() { return NamedThings::Entity("wrapped_present"); }
    // Gives it up to 6 to turn up. Where it must not appear, the call takes that whole time.
    static bool Appears() { return RunUntil(Present, 6); }
    // Timber first, then coins, the two things that the lesson gives.
    static std::pair<double, double> Goods() { return {Count("timber"), Count("coins")}; }
};

TEST_F(ScriptedPlay, AtLevelSixOnlyThePresentCanBeTappedAndItIsOpenedOnce) {
    // The lesson and the kind it spawns must both be there before Launch builds the farm.
    TestLessons::arePlayed = true;
    Data("templates/tutorials/Lessons.json", Lesson);
    Data("tables/entities/town/wrapped_present.json", WrappedPresent);
    // Begins below level six, so the lesson starts through a rise in level.
    Launch(5);
    while (Level() < 6) Play("give experience 50");
    RunFor(4);
    EXPECT_FALSE(Present()) << "The celebration comes first";
    // The level's offer comes before the lesson, too.
    Play("tap LevelUp/take\nwait 1\ntap Offer/close");
    ASSERT_TRUE(Appears());
    // A full level's experience at once, while the present still lies there: he is at seven,
    // beyond the level that the lesson is for.
    Play(Format("give experience {0}\nwait 4\ntap LevelUp/take\nwait 2", PlayerExperience::MaxExp()));
    ASSERT_EQ(Level(), 7);
    // Counted after the level-up is taken, so that what it gave is not mistaken for the present's
    // goods.
    const auto before = Goods();
    EXPECT_TRUE(Player::Current()->Save());

    // Who leaves it lying finds it again, and only one, also when he has got beyond its level.
    LeaveFor(60);
    // At level seven, two branches of the script's first step could go on: the one that finds the
    // present lying, and the one that jumps to the end because the level is past. The first has to
    // win, or the present would lie there for good.
    ASSERT_TRUE(Appears());
    RunFor(6);
    // The script's camera move has to bring the present to the middle: between 780 and 820 across.
    EXPECT_NEAR(WorldTouches::ScreenPoint(Present()->Position()).x, 800, 20);
    TapWidget("MainDisplay/shop");
    // Beside the present, 3 away from it. Like the tap on the shop, this must open nothing while
    // the lesson waits for its one tap.
    WorldTouches::Tap(Present()->Position() + Vector3(3, 0, 0));
    RunFor(0.5);
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());

    // The wait covers the puff and the steps after it, which give the goods.
    Play("tap wrapped_present\nwait 2");
    EXPECT_FALSE(Present());
    // Exactly what the lesson lists: from 10 timber and 500 coins he would come to 12 and 650.
    EXPECT_EQ(Goods(), std::pair(before.first + 2, before.second + 150));
    EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);

    // Leaving once more must neither bring the present back nor pay a second time.
    LeaveFor(60);
    EXPECT_FALSE(Appears());
    EXPECT_EQ(Goods(), std::pair(before.first + 2, before.second + 150));
}

TEST_F(ScriptedPlay, TheOfferOfACoopOutlastsAWindowButNotTheCoopsPlacing) {
    TestLessons::arePlayed = true;
    // Takes the game's own lesson, drops three of its members and gives it another key and level,
    // so the test follows any change in the rest of it.
    Data("templates/tutorials/Lessons.json",
         R"({ "use": "tutorials/FirstBuilding", "remove": ["previous", "free", "forget"],
        "tutorial": { "SavegameKey": "coop", "level": 9 } })");
    Launch(3);
    // The offer counts as shown as long as its box can be found among the widgets.
    auto isOffered = [] { return FindWidget("invitation/box") != nullptr; };
    ASSERT_TRUE(RunUntil(isOffered, 10));
    // An open window hides the offer without ending it: going back brings it up again within 0.6.
    Play("tap bakery\nwait 1\ntap bakery\nwait 1");
    EXPECT_FALSE(isOffered());
    Play("back\nwait 0.6");
    EXPECT_TRUE(isOffered());

    // The camera looks at the spot first, so that the point where the coop is dropped lies on the
    // screen.
    Play("look @8,-13\ntap MainDisplay/shop\nwait 1\ndrag Shop/chicken_coop @8,-13\nwait 4");
    ASSERT_TRUE(NamedThings::Entity("chicken_coop"));
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());
    EXPECT_FALSE(isOffered()) << "It is being built";
}

TEST_F(ScriptedPlay, AScriptPointsAtARecipeOfTheOpenSheetElseAtItsFirstTile) {
    Launch(5);
    // Gives the name of the item on the tile that the script points at, or an empty string when it
    // points at nothing.
    auto point = [&](std::string_view product) -> std::string {
        auto& script = Build<Tutorial>(R"({ "tutorial": { "SavegameKey": "pointer" }, "children": [
            { "tutorialActionSelectReceipe": { "Data": ")" +
                                       std::string(product) + R"(" } }, { "tutorialActionPause": {} }] })");
        // Begin runs the first step at once, and the pause after it keeps the script there, so its
        // targets can be read.
        script.Begin();
        auto* tile = script.UITargets().empty() ? nullptr : script.UITargets()[0]->GetComponent<DragItemPrefab>();
        // The tile is part of the open sheet and not of the script, so it can still be asked after
        // this.
        script.Destroy();
        return tile ? ItemDatabase::Instance()[tile->EntryID()]->Name() : "";
    };
    EXPECT_EQ(point("croissant"), "") << "No sheet is open";
    Play("tap bakery\nwait 1\ntap bakery\nwait 1");
    EXPECT_EQ(point("croissant"), "croissant");
    // The bakery has no recipe for wool, so the pointer falls back to the first tile, bread.
    EXPECT_EQ(point("wool"), "bread");
}

TEST_F(ScriptedPlay, APackedBuildingIsOpenedByATapAndHasWhatItHeldButAYardWithAnimalsStays) {
    Launch(5);
    // Both take the building as an argument, because the one that is opened later is another
    // entity than the one packed.
    auto jobs = [](const EntityBase& building) { return building.GetData<ComponentJobQueueData>(); };
    auto map = [](const EntityBase& building) { return building.GetData<ComponentMapObjectData>(); };
    EntityBase& bakery = The("bakery");
    // First an empty store, then two loaves, of which the first is finished at once. The pack so
    // holds goods and a running job, and both can be looked for after opening.
    jobs(bakery)->ClearDrop();
    for (int job = 0; job < 2; ++job) jobs(bakery)->AddJob(ItemDatabase::Instance()["bread"]);
    jobs(bakery)->DoCurrentJob();
    // Turned round, to see that the pack keeps this as well.
    map(bakery)->SetFlipped(true);
    const Vector3 place = bakery.Position();

    // One script packs two kinds. The pasture has animals, so it must stay with an error, and this
    // must not keep the bakery from being packed.
    Build<Tutorial>(R"({ "tutorial": { "SavegameKey": "packer" }, "children": [
        { "tutorialActionSetTarget": { "kinds": ["bakery", "cow_pasture"] } }, { "tutorialActionPackEntity": {} }] })")
        .Begin();
    EXPECT_TRUE(TookOneError("has animals"));
    EXPECT_FALSE(Yard("cow_pasture").Units().empty());
    // The pack itself has to be saved and loaded, with what it holds.
    LeaveFor(3);
    // No bakery stands while it is packed, and the tap by its name finds the pack.
    EXPECT_TRUE(All("bakery").empty());
    Play("tap bakery\nwait 4");
    EntityBase& opened = The("bakery");
    EXPECT_TRUE(jobs(opened)->GotJob() && jobs(opened)->GotDrop() && map(opened)->IsFlipped());
    // It opens where it was packed, give or take a tenth.
    EXPECT_LT(glm::distance(opened.Position(), place), 0.1f);
}

}
