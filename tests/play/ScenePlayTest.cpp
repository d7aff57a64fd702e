/*
 * Runs tutorial scripts in a live farm: a cutscene lesson that starts by itself at level 8, and
 * single steps that open the shop or a window. The lesson is JSON put in place of the game's own
 * before Launch, while RunStep wraps one step in a script and begins it at once. The expectations
 * look at what a script must leave behind: the building back in its place, the display visible,
 * the camera free and the windows closed.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Scenes.h"
#include "entities/producers/EntityProducer.h"
#include "game_steps/dialogs/UITraningAnimation.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorial.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/GUIManager.h"
#include "windows/shop/ShopWindow.h"

using testing::ElementsAre;

namespace {

// The bakery leaps for wheat; the player sees how many fields are sown at once, and where there are more of them.
constexpr const char* MoreWheat = R"({
  "tutorial": { "SavegameKey": "more_wheat", "AutoStart": "Once" },
  "children": [
    { "name": "level", "tutorialParallel": { "AnyIsFine": true }, "children": [
      { "name": "beyond", "tutorialPrefab": {}, "children": [
        { "name": "passed", "tutorialConditionGotExpPercent": { "level": 8, "percent": 1000 } },
        { "name": "leave", "tutorialActionGoTo": { "Target": "#counts" } },
      ] },
      { "name": "reached", "tutorialPrefab": {}, "children": [
        { "name": "eight", "tutorialConditionOnLevel": { "Level": 8 } },
      ] },
    ] },
    { "name": "calm", "use": "tutorials/Invitation" },
    { "name": "watch", "tutorialActionCtrl": { "AllowTargets": false, "AllowUITargets": false } },
    { "name": "hideDisplay", "tutorialActionMainUI": {} },
    { "name": "bakery", "tutorialActionSetTarget": { "kinds": ["bakery", "barn"] } },
    { "name": "scene", "tutorialParallel": {}, "children": [
      { "name": "cutscene", "tutorialPrefab": {}, "children": [
        { "name": "leap", "tutorialActionPlayCutscene": {
          "Target": "lessons/HappyBuilding", "isAsset": true, "atTarget": true, "EndTargetPositions": ["building"] } },
      ] },
      { "name": "effects", "tutorialPrefab": {}, "children": [
        { "name": "untilItLands", "tutorialActionWait": { "Seconds": 1.74 } },
        { "name": "wheat", "tutorialActionShowBubble": { "Icon": "wheat", "Time": 1.5 } },
      ] },
    ] },
    { "name": "showDisplay", "tutorialActionMainUI": { "Parts": ["Main", "Bubbles"] } },
    { "name": "stepBack", "tutorialActionCameraMove": { "WaitForAnimation": true } },
    { "name": "sweep", "tutorialActionShowAnimation": {} },
    { "name": "fields", "tutorialActionOpenShop": { "kind": "field" } },
    { "name": "counts", "tutorialActionConditionsEnd": {} },
  ],
})";

class ScenePlay : public PlayTest {
protected:
    // Null while no cutscene stands in a scene, so it also tells whether one is playing.
    static SceneObject* Stage() { return Scenes::FindInAnyScene("HappyBuilding"); }
    // Must be called below the level: it ends by taking the level-up window, which is there only
    // after a rise.
    static void Reach(int level) {
        while (Level() < level) Play("give experience 50");
        Play("wait 4\ntap LevelUp/take");
    }
    // Its members' steps are over when this returns, or wait for something.
    Tutorial& RunStep(const std::string& step) {
        // The step is the inside of a JSON object without its braces, such as
        // "tutorialActionOpenShop": {}. The script has no SavegameKey, and it is not destroyed
        // here.
        auto& script = Build<Tutorial>("{ \"tutorial\": {}, \"children\": [{" + step + "}] }");
        script.Begin();
        return script;
    }
};

TEST_F(ScenePlay, AtLevelEightTheBakeryLeapsOnceAndWorksOnAsBefore) {
    TestLessons::arePlayed = true;
    Data("templates/tutorials/Lessons.json", MoreWheat);
    // One level below the eight that the lesson waits for, so that the rise itself starts it.
    Launch(7);
    EntityProducer& bakery = The("bakery");
    auto* jobs = bakery.GetData<ComponentJobQueueData>();
    // With its goods cleared away and one cake in the queue, the bakery is surely at work, which
    // the animator's state is checked for after the leap.
    jobs->ClearDrop();
    jobs->AddJob(ItemDatabase::Instance()["cake"]);
    // The cutscene moves the building itself, so its place and the name of its view are kept to
    // compare afterwards.
    const Vector3 place = bakery.Position();
    const std::string view = bakery.ViewGameObject()->LogName();
    Reach(8);
    ASSERT_TRUE(RunUntil(Stage));
    EXPECT_TRUE(GUIManager::IsUIHidden("Main"));
    // The display is hidden, so this tap must do nothing; the empty list of windows below proves
    // it.
    TapWidget("MainDisplay/shop");
    ASSERT_TRUE(RunUntil([&] { return bakery.Position().y > 0.5f; }, 3));
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());

    ASSERT_TRUE(RunUntil([] { return GUIManager::GetOpened<UITraningAnimation>(); }));
    // By the time the sweep over the fields is shown, the stage must be gone and the display back.
    EXPECT_FALSE(Stage() || GUIManager::IsUIHidden("Main"));
    EXPECT_TRUE(SamePosition(bakery.Position(), place));
    EXPECT_EQ(bakery.ViewGameObject()->LogName(), view);
    EXPECT_TRUE(bakery.GetViewComponentInChildren<Animator>()->CurrentState().IsName("work"));

    // Who leaves before its end sees it again.
    EXPECT_TRUE(Player::Current()->Save());
    // The script's "counts" step comes after the shop, so leaving during the sweep must bring the
    // whole lesson again.
    LeaveFor(60);
    // Waits longer than before, as the cutscene plays first.
    ASSERT_TRUE(RunUntil([] { return GUIManager::GetOpened<UITraningAnimation>(); }, 15));
    Play("wait 5\ntap Training/ok\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("ShopWindow"));
    // Once the shop is open the lesson holds nothing back: the camera is free, and after closing
    // the shop a tap on the bakery opens a window again.
    EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);
    Play("tap Shop/close\nwait 1\ntap bakery\nwait 1");
    EXPECT_TRUE(GUIManager::AnyWindowsOpened());

    // Now the lesson has counted. After 6 neither its stage nor a window may have appeared.
    LeaveFor(60);
    RunFor(6);
    EXPECT_FALSE(Stage() || GUIManager::AnyWindowsOpened());
    // Looked up again, since the reference from above belongs to the farm before he left.
    EXPECT_TRUE(SamePosition(The("bakery").Position(), place));
}

TEST_F(ScenePlay, AScriptOpensTheShopWhereItIsAskedTo) {
    Launch(5);
    auto& shop = *ShopWindow::Instance();
    struct Case {
        // The members go into the step's object as they are. What is shown names a kind whose
        // category must be selected.
        const char *members, *shown;
    };
    // Asking for nothing gives the same page as "yards". For a target of type Entity, the index
    // 900 and the index 1 both lead to the page of the fields. Just the category is compared, so
    // any other kind on the same page would do as well.
    for (const Case& each : {Case{R"("kind": "bakery")", "bakery"},
                             {R"("category": "yards")", "chicken_coop"},
                             {"", "chicken_coop"},
                             {R"("targetType": "Entity", "targetIndex": 900)", "field"},
                             {R"("targetType": "Entity", "targetIndex": 1)", "field"},
                             {R"("targetType": "Category", "targetIndex": 1)", "field"}}) {
        RunStep("\"tutorialActionOpenShop\": {" + std::string(each.members) + "}");
        EXPECT_TRUE(shop.IsOpened() && shop.IsCategorySelected(*shop.GetItemPath(&Kind(each.shown)))) << each.members;
        // The next case must open the shop by itself, and not find it open from this one.
        shop.CloseNow();
    }
}

TEST_F(ScenePlay, EveryWindowForAnEntityBearsToBeOpenedForNone) {
    Launch(12);
    // Each window is opened twice, with OpenForTarget on and off, while the script has set no
    // target. New subclasses of EntityWindowBase are covered without a change here.
    for (WindowBase* window : GUIManager::GetWindows(EntityWindowBase::StaticType()))
        for (const char* forTarget : {"true", "false"}) {
            RunStep(Format(R"("tutorialActionUIOpen": { "Target": "{0}", "OpenForTarget": {1} })",
                           window->DynamicType().name, forTarget));
            // Gives the window time to open and to run some frames without an entity before it is
            // closed.
            RunFor(0.5);
            GUIManager::CloseAllWindows(true);
            RunFor(0.5);
            // Half a second after closing it must be gone, or it would spoil the turn of the next
            // one.
            EXPECT_FALSE(window->IsOpened()) << window->DynamicType().name;
        }
    // The one error that these openings are expected to log.
    EXPECT_TRUE(TookOneError("Trader is not set"));
}

}
