/*
 * Drives the ready-made guiding steps (buying, hurrying, starting and collecting jobs, clearing)
 * as a clumsy player would, and checks where each leads him next. One test loads a whole lesson
 * from JSON and goes through it mistake by mistake; the others wrap a step with Guide and look at
 * one behaviour. LaunchAt must come before Guide, as it starts the game and subscribes the static
 * counters. LeadsTo waits for the spoken line and the pointer together, and ExpectNoTrace checks
 * that nothing of a lesson has stayed behind.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityProducer.h"
#include "game_steps/guided/TutorialPrefabBuyItem.h"
#include "game_steps/guided/TutorialPrefabJobAction.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorial.h"
#include "services/ads/AdMediation.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "support/TestLessons.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/guide/BubbleDialog.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "windows/shop/ShopWindow.h"
#include "world/map/Map.h"

namespace {

// Rosa has the player build a second mill, make and collect its first feed, and clear a stump.
constexpr const char* SecondMill = R"({
  "tutorial": { "SavegameKey": "second_mill", "AutoStart": "Once", "level": 8 },
  "children": [
    { "name": "loaded", "tutorialParallel": { "AnyIsFine": true }, "children": [
      { "name": "beyond", "tutorialPrefab": {}, "children": [
        { "name": "nine", "tutorialConditionOnLevel": { "Level": 9 } },
        { "name": "leave", "tutorialActionGoTo": { "Target": "#counts" } },
      ] },
      { "name": "below", "tutorialPrefab": {}, "children": [
        { "name": "moment", "tutorialActionWait": { "Seconds": 0 } },
      ] },
    ] },
    { "name": "level", "tutorialConditionOnLevel": { "Level": 9 } },
    { "name": "calm", "tutorialConditionNoWindows": { "IgnoreDrag": false, "IgnoreRestrictions": false } },
    { "name": "stillCalm", "tutorialParallel": { "AnyIsFine": true }, "children": [
      { "name": "window", "tutorialPrefab": {}, "children": [
        { "name": "opened", "tutorialConditionWindowOpened": {} },
        { "name": "again", "tutorialActionGoTo": { "Target": "#calm" } },
      ] },
      { "name": "pause", "tutorialPrefab": {}, "children": [
        { "name": "moment", "tutorialActionWait": { "Seconds": 2 } },
      ] },
    ] },
    { "name": "saveLevel", "tutorialActionSave": {} },
    { "name": "begin", "tutorialActionConditionsEnd": {} },
    { "name": "onlyTargets", "tutorialActionCtrl": {} },
    { "name": "means", "tutorialActionGiveItem": { "Items": [{ "item": "coins", "count": 1200 }, { "item": "axe", "count": 1 }] } },
    { "name": "buy", "tutorialPrefabBuyItem": {
      "Entity": "feed_mill", "UsePreferedPosition": true, "PreferedPosition": [7.5, 0, 1.5], "SpeakerObject": "rosa",
      "TextClickShop": "second_mill_shop", "TextSelectCategory": "second_mill_tab", "TextBuyObject": "second_mill_row",
      "TextConfirmBought": "second_mill_place" } },
    { "name": "hurry", "tutorialPrefabSpeedup": {
      "FreeSpeedup": true, "SpeakerObject": "rosa", "arrowPosition": [0, 1, 0],
      "TextTap": "second_mill_site", "TextSpeedup": "second_mill_hurry", "TextNoJobs": "second_mill_open" } },
    { "name": "mill", "tutorialActionSetTarget": { "kinds": ["feed_mill"], "Order": "Reversed" } },
    { "name": "make", "tutorialPrefabJobStart": {
      "Item": "cow_feed", "AddLacking": true, "DynamicTargetNextPageButton": "NextPage", "SpeakerObject": "rosa",
      "TextTap": "second_mill_tap", "TextAction": "second_mill_feed", "TextFail": "second_mill_again" } },
    { "name": "finish", "tutorialPrefabFinishAll": { "saveTargets": true } },
    { "name": "collect", "tutorialPrefabJobCollect": {
      "SpeakerObject": "rosa", "TextTap": "second_mill_collect", "TextFail": "second_mill_again" } },
    { "name": "stump", "tutorialActionSpawn": { "SetTarget": true, "Entity": "old_stump", "Position": [4.5, 0, -16.5] } },
    { "name": "toStump", "tutorialActionCameraMove": { "WaitForAnimation": true } },
    { "name": "clear", "tutorialPrefabCollectEntity": {
      "DragItem": "axe", "SpeakerObject": "rosa", "TextTap": "second_mill_stump", "TextSwap": "second_mill_axe" } },
    { "name": "counts", "tutorialActionConditionsEnd": {} },
    { "name": "over", "tutorialActionClearTarget": {} },
  ],
})";
// A kind made for the lesson below. It needs one axe and drops 12 coins, which is part of the
// reason why the coins are compared with some tolerance at the end.
constexpr const char* OldStump = R"({
  "id": 7900, "icon": "stump", "level": 9,
  "behaviour": { "is": "EntityGarbage", "itemRequired": "axe",
    "DroppedItems": [{ "item": "experience", "count": 5 }, { "item": "coins", "count": 12 }] },
  "prefab": { "use": "village/Building", "set": { "picture/SpriteRenderer.sprite": "stump" },
    "parts": ["AreaShadow"], "boxCollider": { "size": [0.8, 0.6, 0.8], "center": [0, 0.3, 0] } },
  "components": { "MAP": { "Size": [1, 0.8, 1] } },
})";

class GuidedSteps : public PlayTest {
protected:
    void LaunchAt(int level) {
        Launch(level);
        AdMediation::Current = nullptr;
        TutorialPrefabJobAction::TutorialJobActionFail.Add<[] { ++fails; }>();
        TutorialPrefabJobAction::TutorialJobActionSuccess.Add<[](const std::string&, int left) { unserved = left; }>();
        TutorialPrefabBuyItem::TutorialPurchaseActionFail.Add<[] { ++misplaced; }>();
    }
    // A lesson that chooses these kinds, and then plays one step.
    Tutorial& Guide(std::string_view kinds, std::string_view step) {
        // The step's text is pasted between braces, so a caller can close its own object and open
        // another. That is how the test of running jobs gets a pause in after its step.
        lesson = &Build<Tutorial>(Format(R"({ "tutorial": { "SavegameKey": "guided" }, "children": [
            { "tutorialActionCtrl": {} }, { "tutorialActionSetTarget": { "kinds": [{0}] } }, { {1} } ] })",
                                         kinds, step));
        lesson->Begin();
        // Gives the step time to choose its targets and show its pointer, or to find that it has
        // nothing to do.
        RunFor(1);
        return *lesson;
    }

    static bool Says(std::string_view key) {
        // Compared through the language table, so the tests name keys and don't depend on the
        // wording.
        return UITutorialInterface::IsOpen() && TextOf("Guide/line") == Language::Get(key);
    }
    testing::AssertionResult LeadsTo(std::string_view key) const {
        // Both must hold at the same moment: a line without a pointer, or a pointer under an old
        // line, is not yet guidance. After 8 seconds the failure tells which of the two is
        // missing.
        if (RunUntil([&] { return Says(key) && FloatingGUI::DoesExists(lesson); }, 8)) {
            RunFor(1);  // until the camera is there
            return testing::AssertionSuccess();
        }
        return testing::AssertionFailure() << (UITutorialInterface::IsOpen() ? TextOf("Guide/line") : "Nobody speaks")
                                           << (FloatingGUI::DoesExists(lesson) ? "" : ", and nothing is pointed at");
    }
    const SceneObject* PointedAt() const { return FloatingGUI::GetTarget(lesson); }
    static SceneObject* TabOf(std::string_view kind) {
        // The tab is found through the shop's own path for the kind, so the test needn't know how
        // the categories are arranged.
        ShopWindow& shop = *ShopWindow::Instance();
        return &shop.GetCategoryObject(*shop.GetItemPath(&Kind(kind)))->GetObject();
    }
    // Nothing of a lesson is left.
    void ExpectNoTrace() const {
        EXPECT_FALSE(FloatingGUI::DoesExists(lesson));
        EXPECT_FALSE(UITutorialInterface::IsOpen());
        EXPECT_TRUE(BubbleDialog::Opened().empty());
        EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);
        // Some steps make hurrying free. A price above zero for 600 seconds shows that this has
        // ended with the lesson.
        EXPECT_GT(GamePricing::SpeedUpPrice(600), 0);
        for (const SceneObject* root : Scenes::Roots(Scenes::ActiveName())) EXPECT_NE(root->Name(), "temp");
    }

    Ref<Tutorial> lesson;
    // Static because the subscribed lambdas capture nothing. The counts are not set back by
    // LaunchAt, so they add up in the course of a test; -1 stands for no success reported yet.
    static inline int fails = 0, unserved = -1, misplaced = 0;
};

TEST_F(GuidedSteps, TheLessonOfTheSecondMillLeadsBackAfterEveryMistakeAndLeavesNothingBehind) {
    TestLessons::arePlayed = true;
    // Both files have to be in place before the launch, which is when the game reads its lessons
    // and kinds.
    Data("templates/tutorials/Lessons.json", SecondMill);
    Data("tables/entities/garbage/old_stump.json", OldStump);
    LaunchAt(8);
    // This lesson comes from the data and not from Guide, so it is looked up by its key; the
    // helpers then work on it just the same.
    lesson = *std::ranges::find(Tutorial::Existing(), "second_mill", [](Tutorial* t) { return t->SavegameKey; });
    // The lesson starts at level 8 but waits for 9. Its window must be taken too, because the
    // lesson goes on only after two seconds without any window.
    Play("give experience 2000\nwait 4\ntap LevelUp/take\nwait 4");
    // Counted after the lesson has handed out 1200 coins and an axe. That is why both are lower at
    // the end: the mill costs the coins, and the stump the axe.
    const double axes = Count("axe"), coins = Count("coins");

    ASSERT_TRUE(LeadsTo("second_mill_shop"));
    // None of these taps may lead away from the shop button while the lesson points at it.
    Play("tap bakery\ntap MainDisplay/rooms\nback\nwait 1");
    EXPECT_TRUE(LeadsTo("second_mill_shop"));
    Play("tap MainDisplay/shop");
    ASSERT_TRUE(LeadsTo("second_mill_tab"));
    Play("back\nwait 1");
    EXPECT_TRUE(LeadsTo("second_mill_shop"));
    Play("tap MainDisplay/shop\nwait 1");
    // A wrong category must not count as the right one, so the line about the tab stays.
    TapWidget(*TabOf("cow_pasture"));
    EXPECT_TRUE(LeadsTo("second_mill_tab"));
    TapWidget(*TabOf("feed_mill"));

    // The row is farther down. Another one, and a drag that ends too early.
    RunFor(3);
    EXPECT_FALSE(FloatingGUI::DoesExists(lesson)) << "The list is his to scroll";
    // The drag would be long enough to pull a building out onto the map, but this row isn't the
    // one asked for.
    DragWidget("Shop/bakery", Vector2(600, 0));
    EXPECT_FALSE(Map::IsDragging());
    // Scrolls by 200 at a time until the pointer returns, which happens once the mill's row is in
    // view. The limit of nine keeps a missing row from looping for ever.
    for (int i = 0; i < 9 && !FloatingGUI::DoesExists(lesson); ++i) DragWidget("Shop/rows", Vector2(0, 200));
    ASSERT_TRUE(LeadsTo("second_mill_row"));
    DragWidget("Shop/feed_mill", Vector2(60, 0));
    ASSERT_TRUE(LeadsTo("second_mill_row"));
    // On the lane there is no room for it.
    Play("drag Shop/feed_mill @9.5,-5.5 1.5\nwait 1\nback\nwait 1");
    EXPECT_TRUE(Map::IsDragging());
    EXPECT_GT(misplaced, 0);
    ASSERT_TRUE(LeadsTo("second_mill_place"));
    const auto buttons = Map::DraggedObject()->GetSceneObject().GetComponentsBelow<Group>(false);
    EXPECT_EQ(std::ranges::count_if(buttons, &Group::IsGrey), 2) << "neither the tick nor the cross would do anything";
    // The map runs away with it, and comes back.
    Play("drag 300 200 1500 200 0.2\nwait 0.2\ndrag 300 200 1500 200 0.2\nwait 4");
    // Let go at z 2.5, one unit away from the place at 1.5 that the lesson prefers, to see the
    // mill drawn over to it.
    Play("drag feed_mill:2 @7.5,2.5 1.5");

    ASSERT_TRUE(LeadsTo("second_mill_site"));
    EntityBase* site = NamedThings::Entity("feed_mill:2");
    EXPECT_EQ(site->Position(), Vector3(7.5f, 0, 1.5f)) << "It moves over to the place that was shown";
    Play("tap bakery\nwait 1\ntap feed_mill:2");
    ASSERT_TRUE(LeadsTo("second_mill_hurry"));
    // Closing the sheet takes him back one step, to the building site, and not to the start of the
    // lesson.
    Play("back");
    ASSERT_TRUE(LeadsTo("second_mill_site"));
    const double gems = Count("gems");
    Play("tap feed_mill:2");
    ASSERT_TRUE(LeadsTo("second_mill_hurry"));
    Play("tap Progress/one");
    // The step sets FreeSpeedup, so finishing the site at once must leave the gems as they were.
    EXPECT_EQ(Count("gems"), gems);
    ASSERT_TRUE(LeadsTo("second_mill_open"));
    Play("tap bakery\nwait 1\ntap feed_mill:2");

    ASSERT_TRUE(LeadsTo("second_mill_tap"));
    Play("tap bakery\nwait 1\ntap feed_mill:2");
    ASSERT_TRUE(LeadsTo("second_mill_feed"));
    Play("back");
    ASSERT_TRUE(LeadsTo("second_mill_again"));
    Play("tap feed_mill:2");
    ASSERT_TRUE(LeadsTo("second_mill_feed"));
    // The wrong recipe is neither begun nor counted as a failure, and the sheet stays open for the
    // next try.
    Play("drag Factory/chicken_feed feed_mill:2");
    EXPECT_FALSE(All("feed_mill").at(1)->IsWorking());
    DragWidget("Factory/cow_feed", Vector2(30, 0));
    ASSERT_TRUE(LeadsTo("second_mill_again"));
    // One failure for closing the sheet and one for the drag of 30 that ended too early.
    EXPECT_EQ(fails, 2);
    Play("tap feed_mill:2");
    ASSERT_TRUE(LeadsTo("second_mill_feed"));
    Play("drag Factory/cow_feed feed_mill:2");

    // The feed needs no waiting, since the lesson finishes running jobs itself between the two
    // steps.
    ASSERT_TRUE(LeadsTo("second_mill_collect"));
    EXPECT_EQ(fails, 2) << "The drop that started it is no failure";
    Play("tap bakery\nwait 1\ntap feed_mill:2");
    ASSERT_TRUE(LeadsTo("second_mill_stump"));
    // Tapping another building first must not disturb the lesson or put an end to the step.
    Play("tap cottage\nwait 1\ntap old_stump");
    ASSERT_TRUE(LeadsTo("second_mill_axe"));
    Play("back");
    ASSERT_TRUE(LeadsTo("second_mill_stump"));
    Play("tap old_stump");
    ASSERT_TRUE(LeadsTo("second_mill_axe"));
    Play("drag Garbage/axe old_stump\nwait 2");

    EXPECT_FALSE(lesson->IsPlaying());
    ExpectNoTrace();
    EXPECT_EQ(Count("axe"), axes - 1);
    EXPECT_NEAR(Count("coins"), coins - 1200, 50);
    LeaveFor(60);
    RunFor(4);
    EXPECT_FALSE(UITutorialInterface::IsOpen()) << "It comes once";
}

TEST_F(GuidedSteps, ALoadInTheMiddleOfAStepLeavesNothingOfIt) {
    LaunchAt(8);
    // Each round loads this state again, so a step always begins from the same farm.
    Player::Current()->Save();
    // Each pair holds the kinds to choose as targets and the step to interrupt.
    const std::pair<const char*, const char*> steps[] = {
        {R"("bakery")",
         R"("tutorialPrefabBuyItem": { "Entity": "field", "AutoOpen": "OpenShop", "TextBuyObject": "second_mill_row",
            "UsePreferedPosition": true, "PreferedPosition": [7, 0, 5] })"},
        {R"("bakery")", R"("tutorialPrefabJobStart": { "Item": "bread", "TextTap": "second_mill_tap" })"},
        {R"("bakery")", R"("tutorialPrefabJobCollect": { "TextTap": "second_mill_tap" })"},
        {R"("stump")", R"("tutorialPrefabCollectEntity": { "DragItem": "axe", "TextTap": "second_mill_tap" })"},
        {R"("dairy")", R"("tutorialPrefabSpeedup": { "FreeSpeedup": true, "TextTap": "second_mill_tap" })"}};
    for (const auto& [kind, step] : steps) {
        SCOPED_TRACE(step);
        // The step that hurries the dairy needs a running job, and every load takes the last one
        // away, so it is added in each round.
        All("dairy")[0]->Jobs()->AddJob(All("dairy")[0]->Jobs()->RecipeList[0]->Item.Data());
        Guide(kind, step);
        // Shows that the step is really under way; otherwise the load would have nothing to clear
        // up.
        ASSERT_TRUE(FloatingGUI::DoesExists(lesson));
        Player::Current()->Load();
        RunFor(1.5);
        ExpectNoTrace();
        Tidy();
    }
}

TEST_F(GuidedSteps, ARecipeOnAnotherPageIsReachedThroughThePageButtonAndWhatItLacksIsGiven) {
    LaunchAt(12);
    Collect(The("bakery"));
    // Without honey the cake couldn't be started, so the drop below works only if AddLacking has
    // supplied it.
    PlayerItems::Current()->RemoveItem(ItemDatabase::Instance()["honey"]->id, Count("honey"));
    Guide(
        R"("bakery")",
        R"("tutorialPrefabJobStart": { "Item": "cake", "AddLacking": true, "DynamicTargetNextPageButton": "NextPage" })");
    Play("tap bakery\nwait 1");
    // The cake isn't on the first page, so the pointer shows the way to the next one and moves to
    // the recipe after the page is turned.
    ASSERT_EQ(PointedAt(), FindWidget("Factory/next"));
    Play("tap Factory/next\nwait 1");
    ASSERT_EQ(PointedAt(), NamedThings::Widget("Factory/cake"));
    Play("drag Factory/cake bakery\nwait 1");
    EXPECT_TRUE(The("bakery").IsWorking());
    EXPECT_FALSE(lesson->IsPlaying());
}

TEST_F(GuidedSteps, AQuestionThatCoversTheGuidanceCanBeAnsweredWhateverIsRestricted) {
    LaunchAt(8);
    Collect(The("bakery"));
    // AddLacking is not set here, so the missing wheat brings up a question when the bread is
    // dropped.
    PlayerItems::Current()->RemoveItem(ItemDatabase::Instance()["wheat"]->id, Count("wheat"));
    Guide(R"("bakery")", R"("tutorialPrefabJobStart": { "Item": "bread" })");
    // Closing the question declines it: nothing is baked, and the lesson starts over at the
    // bakery. The second time it is answered with its button, and the bread goes in.
    Play("tap bakery\nwait 1\ndrag Factory/bread bakery\nwait 1\ntap Dialog/close\nwait 2");
    EXPECT_TRUE(lesson->IsPlaying());
    ASSERT_EQ(PointedAt(), The("bakery").ViewGameObject());
    Play("tap bakery\nwait 1\ndrag Factory/bread bakery\nwait 1\ntap Dialog/buttons\nwait 2");
    EXPECT_TRUE(The("bakery").IsWorking());
    EXPECT_FALSE(lesson->IsPlaying());
}

TEST_F(GuidedSteps, HeMayLookAroundUntilTheWindowIsOpenWhichMayStayOpen) {
    LaunchAt(8);
    Collect(The("bakery"));
    Guide(R"("bakery")",
          R"("tutorialPrefabJobStart": { "Item": "bread", "UnblockOpenPart": true, "DoNotCloseWindow": true,
        "SpeakerObject": "rosa", "TextTap": "second_mill_tap", "TextAction": "second_mill_feed" })");
    // UnblockOpenPart leaves the shop and other buildings open to him as long as the bakery's
    // sheet is closed.
    Play("tap MainDisplay/shop\nwait 1");
    EXPECT_TRUE(FindWidget("Shop/rows"));
    Play("back\nwait 1\ntap dairy\nwait 1\nback\nwait 1\nlook bakery\ntap bakery");
    ASSERT_TRUE(LeadsTo("second_mill_feed"));
    // Once the sheet is open, the freedom ends and the camera is restricted completely.
    EXPECT_TRUE(GameCamera::IsRestricted(GameCamera::Restrictions::Everything));
    Play("drag Factory/bread bakery\nwait 1");
    EXPECT_FALSE(lesson->IsPlaying());
    // DoNotCloseWindow lets the sheet outlast the lesson.
    EXPECT_TRUE(FindWidget("Factory/bread"));
    ASSERT_EQ(fails, 0);
}

TEST_F(GuidedSteps, OfSeveralProducersOnlySoManyMustBeServed) {
    LaunchAt(8);
    Guide(R"("field")", R"("tutorialPrefabJobStart": { "Item": "wheat", "OneIsEnough": false, "RequiredActions": 2 })");
    Play("tap field:4\nwait 1\ndrag Produce/wheat field:4\nwait 1");
    // One of the two required fields is sown. The closed sheet counts as a failure, but the lesson
    // goes on to the next field.
    EXPECT_TRUE(lesson->IsPlaying());
    EXPECT_EQ(fails, 1);
    Play("tap field:5\nwait 1\ndrag Produce/wheat field:5\nwait 1");
    EXPECT_FALSE(lesson->IsPlaying());
    // The success reports one target left over: with two served, the lesson lets the last one go.
    EXPECT_EQ(unserved, 1);
}

TEST_F(GuidedSteps, TheWayOfASweepBeginsAtTheMarkedFieldAndWhoMissesThatBeginsAnew) {
    LaunchAt(8);
    Guide(R"("field")", R"("tutorialPrefabJobCollect": { "OneIsEnough": false })");
    Play("tap field:2\nwait 1");
    ASSERT_EQ(PointedAt(), NamedThings::Widget("Produce/tile"));
    const auto way = FloatingGUI::Get(lesson)->Targets();
    // The way begins with elements of the interface; the first one in world space is the field
    // where the sweep should start.
    const auto first = std::ranges::find(way, CoordSpace::WorldSpace, &FloatingElement::TargetElement::Space);
    ASSERT_NE(first, way.end());
    // Names count from 1 and the list from 0, so field:2 is the element at index 1.
    EXPECT_EQ(first->Target, All("field")[1]->ViewGameObject());
    // Field 1 is ripe as well, but it isn't the marked one. It must stay unharvested, and the
    // basket is closed.
    Play("drag Produce/tile field:1\nwait 1");
    EXPECT_TRUE(All("field")[0]->IsReady());
    EXPECT_EQ(fails, 1);
    EXPECT_FALSE(FindWidget("Produce/tile"));
}

TEST_F(GuidedSteps, HerWordsLeaveTheStoragesCounterAndAFedAnimalsTimeInSight) {
    // One template serves both halves: the first gap takes the kind of step, the second the item.
    constexpr const char* step = R"("{0}": { "Item": "{1}", "OneIsEnough": false, "SpeakerObject": "rosa",
        "TextTap": "first_harvest_tap", "TextAction": "first_harvest_basket", "TextFail": "first_harvest_rest" })";
    for (Vector2Int size : {Vector2Int(1600, 900), Vector2Int(900, 1600)}) {
        SCOPED_TRACE(size.x);
        Screen::SetSize(size);
        LaunchAt(4);
        auto expectCounterInSight = [](std::string_view line) {
            ASSERT_TRUE(Says(line));
            const Rect counter = Frame::Of(WidgetAt("indicators/bar")).ScreenRect();
            EXPECT_FALSE(UITutorialInterface::Covered().Overlaps(counter)) << line;
        };
        Guide(R"("field")", Format(step, "tutorialPrefabJobCollect", "wheat"));
        // The basket is pressed and moved but not released, so the storage's counter is on show
        // while the line about the basket is still up.
        Play("tap field:1\nwait 1\ndown Produce/tile\nmove field:1\nwait 1");
        expectCounterInSight("first_harvest_basket");
        // Letting go after a single field leaves others ripe, so the line for a failed sweep
        // follows, and it must not cover the counter either.
        Play("up\nwait 1");
        expectCounterInSight("first_harvest_rest");
        // The first lesson has to go before the next is built, or two would be guiding at once.
        lesson->Destroy();
        RunFor(1);

        Guide(R"("cow")", Format(step, "tutorialPrefabJobStart", "milk"));
        Play("give cow_feed 1\ntap cow\nwait 1.5\ndrag FeedAnimal/milk cow\nwait 1.5\ntap cow\nwait 1.5");
        ASSERT_TRUE(FindWidget("Progress"));
        // With the fed cow's time on show, her words must take up no room at all.
        EXPECT_EQ(UITutorialInterface::Covered().width, 0);
    }
}

TEST_F(GuidedSteps, AnAnimalThatIsToBeMilkedFirstIsNotToBeFed) {
    LaunchAt(8);
    for (EntityAnimal* cow : PlayerEntities::Current()->GetEntities<EntityAnimal>())
        if (const ItemCraftData* milk = cow->Jobs()->GetRecipe(ItemDatabase::Instance()["milk"])) {
            // Whatever the cows were doing is dropped, so that each has just this one job for
            // milk.
            cow->Jobs()->ClearJobs();
            cow->Jobs()->AddJob(milk->Item.Data());
        }
    // A day is 24 * 3600 = 86400 seconds, enough for the milk to be done. It waits to be
    // collected, so no cow can take a new job and the step is over at once.
    Skip(24 * 3600);
    RunFor(3);
    Guide(R"("cow")", R"("tutorialPrefabJobStart": { "Item": "milk", "OneIsEnough": false })");
    EXPECT_FALSE(lesson->IsPlaying()) << "he isn't let at the basket";
}

TEST_F(GuidedSteps, ItCountsWhatHeOwnsAlready) {
    LaunchAt(8);
    // True means that the lesson goes on. Counts of 0 and 6 are met already and 7 is not, so he
    // owns six fields; -2 isn't compared in this way, as it still asks for a purchase. The last
    // case names Entity twice, and the dairy has to win over the field.
    const std::pair<const char*, bool> cases[] = {
        {R"("DesiredCount": 0)", false},      {R"("DesiredCount": 6)", false},
        {R"("DesiredCount": 7)", true},       {R"("DesiredCount": -2)", true},
        {R"("QuitIsUnbuyable": true)", true}, {R"("Entity": "dairy", "QuitIsUnbuyable": true)", false}};
    for (const auto& [members, goesOn] : cases) {
        Guide(R"("bakery")", Format(R"("tutorialPrefabBuyItem": { "Entity": "field", {0} })", members));
        EXPECT_EQ(lesson->IsPlaying(), goesOn) << members;
        lesson->Destroy();
    }
}

TEST_F(GuidedSteps, WithoutAnybodyToGuideToAStepIsOver) {
    LaunchAt(8);
    // No weavery stands on this farm, so these steps have no target and must end quietly instead
    // of waiting for ever.
    for (const char* step : {R"("tutorialPrefabJobCollect": {})", R"("tutorialPrefabCollectEntity": {})"}) {
        Guide(R"("weavery")", step);
        EXPECT_FALSE(lesson->IsPlaying()) << step;
    }
    Guide(R"("weavery")", R"("tutorialPrefabSpeedup": {})");
    // The speedup step ends as well, but it reports an error, which has to be taken here.
    EXPECT_TRUE(TookOneError("No targets or targets does not have Job component"));
    EXPECT_FALSE(lesson->IsPlaying());
}

TEST_F(GuidedSteps, RunningJobsAreFinishedAtOnceAndWhoHadNoneIsNoLongerATarget) {
    LaunchAt(8);
    ComponentJobQueueData& dairy = *The("dairy").Jobs();
    dairy.AddJob(dairy.RecipeList[0]->Item.Data());
    // The added pause keeps the lesson alive after its step, so that its targets can still be
    // read.
    Guide(R"("feed_mill", "dairy")",
          R"("tutorialPrefabFinishAll": { "saveTargets": true } }, { "tutorialActionPause": {})");
    // Finished but not collected: the cheese waits as a drop, and no job is left.
    EXPECT_TRUE(dairy.GotDrop() && !dairy.GotJob());
    // The feed mill was chosen too, but it had no job to finish, so saveTargets drops it from the
    // list.
    EXPECT_THAT(lesson->Targets(), testing::ElementsAre(&The("dairy")));
}

TEST_F(GuidedSteps, AFullBarnHoldsNobodyAndADialogTakesNoGuidanceWithIt) {
    LaunchAt(8);
    const int brick = ItemDatabase::Instance()["brick"]->id;
    // Added with NoCheck, so that the 400 bricks get in and fill the barn.
    PlayerItems::Current()->AddItem(brick, 400, nullptr, ProcessMethod::NoCheck);
    // A reference, so the level read at the end is the current one and can be compared with the
    // number kept here.
    const ItemStorage& barn = PlayerItems::Current()->GetStorage(brick);
    const int level = barn.StorageLevel();
    Guide(R"("bakery")",
          R"("tutorialPrefabJobCollect": { "SpeakerObject": "rosa", "TextTap": "second_mill_collect" })");
    ASSERT_TRUE(LeadsTo("second_mill_collect"));
    // The bank covers the guidance. The pointer goes away with it on top and must come back,
    // together with the line, when it is closed.
    GUIController::ShowBank(Item::GemID());
    RunFor(1);
    EXPECT_FALSE(FloatingGUI::DoesExists(lesson));
    Play("back");
    ASSERT_TRUE(LeadsTo("second_mill_collect"));
    Play("tap bakery\nwait 1");
    // Tapping the bakery ends the lesson although the barn is full; otherwise he would be held
    // here until he made room.
    EXPECT_FALSE(lesson->IsPlaying());
    EXPECT_EQ(barn.StorageLevel(), level) << "He pays for an enlargement";
}

}
