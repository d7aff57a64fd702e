/*
 * Plays the lessons in a running town and checks when one asks, leads, asks again or counts as
 * done. LaunchWithLessons switches lessons on, marks the wanted ones as unplayed and lets them try
 * to begin, while Begin does the same for one lesson later on. Tests then typically wait for the
 * invitation box, tap it, and read the Guide line, the pointer's target or the play count. A play
 * count of 1 after a reset to 0 tells that the lesson is over, whether it was played through or
 * found to be needless.
 */
#include "app/NamedThings.h"
#include "camera/ExShow.h"
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "entities/characters/EntityCitizen.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "game_economy/customers/CustomerSpawner.h"
#include "game_economy/customers/EntityCustomer.h"
#include "play/PlayTest.h"
#include "presentation/effects/AudioController.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/TaskData.h"
#include "quests/orders/Tasks.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "services/ads/AdMediation.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"
#include "support/WorldTouches.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "ui/pointers/FloatingGUI.h"
#include "windows/shop/ShopWindow.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

namespace {

class LessonsInTurn : public PlayTest {
protected:
    // Zeroes the count of every due lesson before the first TryBegin, so a lesson that begins
    // early already finds the others unplayed. TryBegin runs in the order of Tutorial::Existing,
    // not in that of the list. With an empty list, lessons are switched on but none is made due,
    // and the test starts its own with Begin.
    void LaunchWithLessons(int level, std::initializer_list<std::string_view> due) {
        TestLessons::arePlayed = true;
        Launch(level);
        AdMediation::Current = nullptr;
        for (std::string_view key : due) Tutorials::PlayeCountSet(Lesson(key), 0);
        for (Tutorial* lesson : Tutorial::Existing())
            if (std::ranges::count(due, lesson->SavegameKey)) lesson->TryBegin();
    }
    // Weak tutorials are left out, so 0 can be returned while some are still active.
    static int Speaking() {
        return int(std::ranges::count_if(Tutorials::ActiveTutorials(), [](Tutorial* each) { return !each->IsWeak(); }));
    }
    // The key must belong to an existing tutorial, because the iterator that find returns is
    // dereferenced at once.
    static Tutorial& Lesson(std::string_view key) {
        return **std::ranges::find(Tutorial::Existing(), key, &Tutorial::SavegameKey);
    }
    // Resets the count first, so that a lesson already played can start again. It tries just once
    // and doesn't wait for anything to appear, which is why callers follow it with RunUntil or
    // RunFor.
    static Tutorial& Begin(std::string_view key) {
        Tutorials::PlayeCountSet(Lesson(key), 0);
        Lesson(key).TryBegin();
        return Lesson(key);
    }
    // The invitation is the question that comes before a lesson leads. The tests expect it to
    // vanish while a window is open and to return some seconds after.
    static bool IsAsked() { return FindWidget("invitation/box"); }
    // Any restriction of the camera counts as being led, whatever its kind.
    static bool IsLed() { return GameCamera::GetRestrictions() != GameCamera::Restrictions::None; }
};

// One case for FoundAlone: the level to launch at, the lesson that is due, and the thing whose tap
// must settle that lesson.
struct Find {
    int level;
    const char *lesson, *thing;
};
class FoundAlone : public LessonsInTurn, public testing::WithParamInterface<Find> {};

}

TEST_F(LessonsInTurn, ThoseDueTogetherComeOneAfterTheOtherAndEachIsHeard) {
    LaunchWithLessons(6, {"first_materials", "lesson_berries", "lesson_roads"});
    Play("tap MainDisplay/shop\nwait 70\nback");
    // Adds up, by text, how long each line has been on show. In steps of 0.25 the sum first
    // exceeds 3 at the 13th step, with 3.25, and from then on the line is tapped at each step
    // until it goes.
    std::map<std::string, float> heard;
    // These 600 steps of 0.25 make 150 in all, and the limit of one speaker is checked at each
    // step, not just at the end.
    for (int quarter = 0; quarter < 4 * 150; ++quarter) {
        ASSERT_LE(Speaking(), 1);
        // He reads each line for a while, and then goes on.
        for (const char* line : {"Guide/line", "invitation/line"})
            if (FindWidget(line) && (heard[TextOf(line)] += 0.25f) > 3) TapWidget(line);
        // Every 40th step, once in 10 of running time, a window left open is closed, since it
        // could keep the next lesson from asking. While the camera is led, nothing is closed.
        if (!IsLed() && !TestInterface::OpenWindows().empty() && quarter % 40 == 0) TestInterface::PressBack();
        RunFor(0.25);
    }
    // A line that was never shown gets a fresh entry of 0 from the map and fails the comparison.
    for (const char* line : {"first_materials", "lesson_berries_news", "lesson_roads_news"})
        EXPECT_GT(heard[std::string(Language::Get(line))], 2) << line;
}

TEST_F(LessonsInTurn, WhoHasSentAnOrderBeforeItsLessonIsOnlyPraised) {
    LaunchWithLessons(2, {"first_order"});
    Play("look order_board\ntap order_board\nwait 1\ntap Board/send\nwait 1");
    // Counted after the order has gone out, so the check at the end covers only what the lesson
    // itself does to the stock.
    const double wheat = Count("wheat");
    ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/line"); }, 60));
    EXPECT_EQ(TextOf("Guide/line"), Language::Get("first_order_found"));
    EXPECT_FALSE(IsLed());
    EXPECT_EQ(Count("wheat"), wheat);
}

TEST_F(LessonsInTurn, WhoHasSentTheHarbourItsWheatLongBeforeIsNotAskedForIt) {
    LaunchWithLessons(2, {});
    Play("look order_board\ntap order_board\nwait 1\ntap Board/send\nwait 1");
    Tidy();
    const Tutorial& lesson = Begin("first_order");
    // Here RunUntil has to run out: neither a question nor a line may come in 30. The count of 1
    // then shows that the lesson closed itself in silence and isn't merely still waiting.
    EXPECT_FALSE(RunUntil([] { return IsAsked() || FindWidget("Guide/line"); }, 30));
    EXPECT_EQ(Tutorials::PlayCount(&lesson), 1);
}

TEST_F(LessonsInTurn, WhoHasOnlyServedTownsfolkIsNotPraisedForAnOrderOfTheBoard) {
    LaunchWithLessons(3, {"first_order"});
    // Adds the citizens quest and completes it directly, so a task is finished without the board
    // taking part.
    ASSERT_TRUE(Tasks::Current()->QuestComplete(Tasks::Current()->AddQuest(TaskData::FindAsset("citizens"))));
    // The widget is looked up first, so the text is read only when there is a line. Other lines
    // may appear; just the praise is ruled out.
    EXPECT_FALSE(RunUntil(
        [] { return FindWidget("Guide/line") && TextOf("Guide/line") == Language::Get("first_order_found"); }, 30));
}

TEST_F(LessonsInTurn, WhoServesAGuestByHimselfNeedsNoLesson) {
    // Gives the first customer in the QUEST state, or null if there is none, which the test
    // asserts against before using him.
    static auto waiting = []() -> EntityCustomer* {
        for (EntityCustomer* guest : PlayerEntities::Current()->GetEntities<EntityCustomer>())
            if (guest->CurrentEntityState() == EntityState::QUEST) return guest;
        return nullptr;
    };
    LaunchWithLessons(4, {"lesson_customers"});
    CustomerSpawner::SetCurrentQuestPool(1);
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 600));
    ASSERT_TRUE(waiting());
    // Turning the guest away settles the lesson as well: the question disappears and the count
    // becomes 1.
    waiting()->TryRejectQuest();
    RunFor(3);
    EXPECT_FALSE(IsAsked() || FindWidget("Guide/line"));
    EXPECT_EQ(Tutorials::PlayCount(&Lesson("lesson_customers")), 1);
}

TEST_F(LessonsInTurn, TheFirstGuestThatSheShowsIsOneWhoCanBeServed) {
    LaunchWithLessons(4, {});
    auto guests = [] {
        std::vector<EntityCustomer*> waiting;
        for (EntityCustomer* guest : PlayerEntities::Current()->GetEntities<EntityCustomer>())
            if (guest->IsWaitingForQuest()) waiting.push_back(guest);
        return waiting;
    };
    CustomerSpawner::SetCurrentQuestPool(2);
    ASSERT_TRUE(RunUntil([&] { return guests().size() >= 2; }, 600));
    // Replaces all of the guest's tasks with a single piece of one item, so the test can switch
    // him between servable and not servable at will.
    auto askFor = [](const EntityCustomer& guest, std::string_view item) {
        guest.Quest()->Tasks = {QuestTask(ItemDatabase::Instance()[item]->id, 1)};
    };
    for (const EntityCustomer* guest : guests()) askFor(*guest, "gold");
    // The count is negated to take all gold away: with 5 in stock the command reads "give gold
    // -5". With one wheat added, a guest who asks for gold can't be served, and one who asks for
    // wheat can.
    Play(Format("give gold {0}\ngive wheat 1", -Count("gold")));
    EntityCustomer* last = guests().back();
    // Begun before the gazebo lesson, yet it has to let that one ask first, because every waiting
    // guest wants gold.
    Tutorial& lesson = Begin("lesson_customers");
    Tutorial& next = Begin("lesson_gazebo");
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
    EXPECT_EQ(TextOf("invitation/line"), Language::Get("lesson_gazebo_news")) << "Nobody can be served yet";
    next.Stop();
    askFor(*last, "wheat");
    EXPECT_TRUE(RunUntil([] { return IsAsked(); }, 5));
    lesson.Stop();

    askFor(*last, "gold");
    Begin("lesson_customers");
    // The two waits enclose the lesson's patience. Nothing may come in the first 110 and the
    // question must come in the next 15, so it gives in between 110 and 125 after Begin.
    EXPECT_FALSE(RunUntil([] { return IsAsked(); }, 110));
    EXPECT_TRUE(RunUntil([] { return IsAsked(); }, 15)) << "She doesn't wait for ever";
    askFor(*last, "wheat");
    Play("wait 1\ntap invitation/box\nwait 4");
    EXPECT_EQ(FloatingGUI::GetTarget(&lesson), last->ViewGameObject());
    // He can't be served again, but he has already been pointed at. Opening and closing the
    // settings must therefore bring the question back within 3, without another long wait.
    askFor(*last, "gold");
    Play("tap MainDisplay/settings\nwait 1\nback\nwait 3");
    EXPECT_TRUE(IsAsked()) << "Once she has spoken of him she waits no longer";
}

TEST_F(LessonsInTurn, SheAsksFirstAndMeanwhileEveryTouchIsHis) {
    LaunchWithLessons(8, {"lesson_mine"});
    // Taken before the question comes, so the comparison also covers its arrival: asking may not
    // move the map, only accepting may.
    const Vector3 view = GameCamera::PointCamera();
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 10));
    RunFor(2);
    EXPECT_LT(glm::distance(GameCamera::PointCamera(), view), 0.1f);
    EXPECT_TRUE(Player::Current()->Save());
    for (const char* thing : {"barn", "MainDisplay/shop"}) {
        Play(Format("tap {0}\nwait 1", thing));
        // Passes only if a window is open and the question is gone, so one expectation checks both
        // halves.
        EXPECT_FALSE(TestInterface::OpenWindows().empty() || IsAsked()) << thing;
        Play("back\nwait 3");
        EXPECT_TRUE(IsAsked()) << "She comes back";
    }
    RunFor(30);
    EXPECT_FALSE(IsLed()) << "The map stays where he has it for as long as he thinks";
    Play("tap invitation/box\nwait 4");
    EXPECT_TRUE(FindWidget("Guide/line"));
    EXPECT_FALSE(IsAsked());
}

TEST_F(LessonsInTurn, WhoeverLeavesWhileSheAsksIsAskedAgain) {
    LaunchWithLessons(3, {"lesson_citizens"});
    // The question is left unanswered in the first round, so after LeaveFor it has to come again
    // with the same text.
    for (bool hasLeft : {false, true}) {
        if (hasLeft) LeaveFor(1);
        ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 30));
        EXPECT_EQ(TextOf("invitation/line"), Language::Get("lesson_citizens_news"));
    }
}

TEST_F(LessonsInTurn, ATapOnHerFaceAnswersHerLineAndWhoTapsPastTheNeighbourIsAskedAgain) {
    LaunchWithLessons(3, {"lesson_citizens"});
    ASSERT_TRUE(RunUntil([] { return IsAsked() && FindWidget("questGiver/panel"); }, 30));
    // Both ways of answering lead to the same line. Going to the dairy instead hides that line,
    // and closing its window brings the question back, which is also what the second round starts
    // from.
    for (const char* answer : {"questGiver/panel", "invitation/box"}) {
        Play(Format("wait 1\ntap {0}\nwait 4", answer));
        ASSERT_TRUE(FindWidget("Guide/line"));
        EXPECT_EQ(TextOf("Guide/line"), Language::Get("lesson_citizens_tap"));
        Play("look dairy\nwait 1\ntap dairy\nwait 1");
        EXPECT_FALSE(FindWidget("Guide/line"));
        EXPECT_TRUE(Player::Current()->Save()) << "She waits for him, and not the game";
        Play("back\nwait 3");
        EXPECT_TRUE(IsAsked());
    }
}

TEST_F(LessonsInTurn, WhoHasServedBothNeighboursIsStillShownOneWhoWishesForSomething) {
    LaunchWithLessons(3, {});
    auto neighbours = [] { return PlayerEntities::Current()->GetEntities<EntityCitizen>().ToVector(); };
    // Both neighbours must have come before their wishes are turned down. The loop below ends only
    // because each rejection takes the front customer off the list.
    ASSERT_TRUE(RunUntil([&] { return neighbours().size() == 2; }, 120));
    while (!EntityCitizen::CurrentCustomers.empty()) EntityCitizen::CurrentCustomers.front()->TryRejectQuest();
    const Tutorial& lesson = Begin("lesson_citizens");
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 30));
    Play("wait 12\ntap invitation/box\nwait 4");
    const SceneObject* shown = FloatingGUI::GetTarget(&lesson);
    ASSERT_TRUE(shown);
    // The spot is worked out before the wait, 0.55 above the object's origin. The press then lands
    // where he was seen 0.5 earlier, as a real finger would, even if he has moved since.
    const Vector2 seenAt = WorldTouches::ScreenPoint(shown->Position() + Vector3(0, 0.55f, 0));
    RunFor(0.5);
    Input::Press(seenAt);
    WorldTouches::Release();
    RunFor(1);
    EXPECT_TRUE(FindWidget("Customer/title"));
}

TEST_F(LessonsInTurn, WhoIsCalledAwayFromWhatSheShowsIsAskedAgain) {
    LaunchWithLessons(8, {});
    // The dialog of another ruin is not what she has shown.
    for (const auto& [key, astray] : {std::pair("lesson_mine", "look clock_tower\nwait 1\ntap clock_tower"),
                                      {"lesson_puppy", "tap MainDisplay/settings"}}) {
        SCOPED_TRACE(key);
        Tutorial& lesson = Lesson(key);
        Tutorials::PlayeCountSet(lesson, 0);
        lesson.TryBegin();
        ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 150));
        Play("wait 1\ntap invitation/box\nwait 4");
        ASSERT_TRUE(FindWidget("Guide/line"));
        Play(Format("{0}\nwait 1", astray));
        // Passes only if the line is gone and a window has opened, so the detour is known to have
        // worked before back is pressed.
        EXPECT_FALSE(FindWidget("Guide/line") || TestInterface::OpenWindows().empty());
        Play("back\nwait 3");
        EXPECT_TRUE(IsAsked());
        // The puppy lesson has now been accepted twice. Exactly one root of that name may exist,
        // so the model from the first time must not be left standing beside the second.
        if (key == std::string_view("lesson_puppy")) {
            Play("tap invitation/box\nwait 4");
            EXPECT_EQ(std::ranges::count(Scenes::Roots(Scenes::ActiveName()), "Puppy", &SceneObject::Name), 1);
        }
        // Ends this lesson before the next round, so that the two don't compete for the question.
        lesson.Stop();
    }
}

TEST_F(LessonsInTurn, TheMapStaysWithWhatHeOpensAfterTheFirstOrder) {
    LaunchWithLessons(2, {"first_order"});
    Harvest();
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
    Play("wait 1\ntap invitation/box");
    ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/line"); }, 60));
    // Once the order is sent, the player opens the grocery himself. If the lesson still led the
    // camera, the view would move more than 0.1 during the 10 that follow.
    Play("wait 1\ntap order_board\nwait 1.5\ntap Board/send\nwait 3\nlook grocery\nwait 1\ntap grocery\nwait 1.5");
    ASSERT_FALSE(TestInterface::OpenWindows().empty());
    const Vector3 shown = GameCamera::PointCamera();
    RunFor(10);
    EXPECT_LT(glm::distance(GameCamera::PointCamera(), shown), 0.1f);
}

TEST_F(LessonsInTurn, WhoDiscardsTheFirstOrderIsNoLongerToldToSendIt) {
    LaunchWithLessons(2, {"first_order"});
    Harvest();
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
    Play("wait 1\ntap invitation/box");
    ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/line"); }, 60));
    Play("wait 1\ntap order_board\nwait 1.5\ntap Board/discard\nwait 2");
    // The discard leaves the board open. Only the line and the lesson's pointer have to go, so
    // neither still asks for an order that no longer exists.
    EXPECT_TRUE(FindWidget("Board"));
    EXPECT_FALSE(FindWidget("Guide/line"));
    EXPECT_FALSE(FloatingGUI::DoesExists(&Lesson("first_order")));
}

TEST_F(LessonsInTurn, TheCarterIntroducesHimselfOnceToWhoeverMeetsHimBeforeTheLesson) {
    LaunchWithLessons(2, {"carter", "first_order"});
    // The first visit to the board brings the carter's greeting, and the second brings no line at
    // all, although first_order is due too.
    for (bool isFirst : {true, false}) {
        Play("look order_board\nwait 1\ntap order_board\nwait 1");
        EXPECT_EQ(FindWidget("Guide/line") != nullptr, isFirst);
        if (isFirst) EXPECT_EQ(TextOf("Guide/line"), Language::Get("carter_hello"));
        Play("back\nwait 1");
        EXPECT_FALSE(FindWidget("Guide/line"));
    }
}

TEST_F(LessonsInTurn, TheFirstOnesAskAsWellBeforeTheyLead) {
    LaunchWithLessons(2, {});
    for (std::string_view key : {"first_loaf", "first_sale", "first_feed"}) {
        SCOPED_TRACE(key);
        Tutorial& lesson = Begin(key);
        // Waits for whichever comes first. A lesson that led without asking would end the wait
        // with its line, and the check for the question would then fail.
        RunUntil([] { return IsAsked() || FindWidget("Guide/line"); }, 100);
        EXPECT_TRUE(IsAsked());
        lesson.Stop();
    }
}

TEST_F(LessonsInTurn, WhoHasFedHisCowsOrGroundTheirFeedIsLedToWhatIsMissing) {
    LaunchWithLessons(2, {});
    // Brings the feed to exactly 2, whatever the stock: with none it gives 2, with 5 it gives -3.
    Play(Format("give cow_feed {0}", 2 - Count("cow_feed")));
    EntityProducer& mill = The("feed_mill");
    Tutorial& lesson = Lesson("first_feed");
    // Each round prepares the next. With 2 feed and an idle mill the line names the mill, and as 2
    // is below 3 the mill is set to work. In the second round the feed is ready, so the line is
    // about collecting, and it is collected. In the third the line turns to the cows.
    for (const char* first : {"first_feed_mill", "first_feed_collect", "first_feed_cows"}) {
        Begin("first_feed");
        ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
        Play("wait 1\ntap invitation/box");
        ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/line"); }, 10));
        EXPECT_EQ(TextOf("Guide/line"), Language::Get(first));
        lesson.Stop();
        RunFor(1);
        if (mill.IsReady()) Collect(mill);
        else if (Count("cow_feed") < 3) Make(mill, "cow_feed");
        ASSERT_TRUE(RunUntil([&] { return !mill.IsWorking(); }, 60));
    }

    // With the cows fed and their milk ready, no step of the lesson is left. It must stay silent
    // for 40 and count as played.
    EntityYard& cows = Yard("cow_pasture");
    Feed(cows, "milk");
    ASSERT_TRUE(RunUntil([&] { return cows.IsReady(); }, 90));
    Begin("first_feed");
    RunFor(40);
    EXPECT_FALSE(IsAsked() || FindWidget("Guide/line"));
    EXPECT_EQ(Tutorials::PlayCount(&lesson), 1);
}

TEST_F(LessonsInTurn, WhoFeedsOnlyOneCowIsToldOfTheOther) {
    LaunchWithLessons(2, {"first_feed"});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
    // One drag feeds one cow, so the line has to change to the wording for the cow that is still
    // hungry.
    Play("wait 1\ntap invitation/box\nwait 4\ntap cow\nwait 1\ndrag FeedAnimal/milk cow\nwait 1");
    EXPECT_EQ(TextOf("Guide/line"), Language::Get("first_feed_cows_again"));
}

TEST_P(FoundAlone, WhoeverHasTappedItMeanwhileIsAskedNoMore) {
    const auto& [level, lesson, thing] = GetParam();
    LaunchWithLessons(level, {lesson});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 90));
    Play(Format("look {0}\nwait 1\ntap {0}\nwait 1", thing));
    // Back is pressed only if the tap opened a window. With nothing open, the key would act on the
    // game itself and could send it to the background.
    if (!TestInterface::OpenWindows().empty()) TestInterface::PressBack();
    RunFor(4);
    EXPECT_FALSE(IsAsked() || FindWidget("Guide/line"));
    EXPECT_EQ(Tutorials::PlayCount(&Lesson(lesson)), 1);
}

// The last argument names each case after its thing. Test names must be unique and hold only
// letters, digits and underscores, so a new thing has to fit that; it also tells the two
// lesson_citizens cases apart.
INSTANTIATE_TEST_SUITE_P(, FoundAlone,
                         testing::Values(Find{3, "lesson_citizens", "martha"}, Find{3, "lesson_citizens", "tom"},
                                         Find{5, "lesson_daily_chest", "daily_chest"}, Find{8, "lesson_mine", "mine"},
                                         Find{14, "lesson_snowman", "snowman"}),
                         [](const auto& each) { return std::string(each.param.thing); });

TEST_F(LessonsInTurn, WhoTapsWhatTheArrowShowsNeedNotReadOn) {
    LaunchWithLessons(8, {});
    for (const auto& [key, pointedAt] : {std::pair("lesson_mine", "mine"), {"lesson_puppy", "MainDisplay/shop"}}) {
        SCOPED_TRACE(key);
        Begin(key);
        ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 150));
        Play("wait 1\ntap invitation/box\nwait 1");
        Play(Format("tap {0}\nwait 1.5", pointedAt));
        EXPECT_FALSE(FindWidget("Guide/line"));
        EXPECT_FALSE(IsLed());
        EXPECT_EQ(Speaking(), 0);
        // A dialog left by the tap is closed before the next lesson begins. The comma keeps both
        // calls under the condition.
        if (FindWidget("Dialog/BlueButton")) TestInterface::PressBack(), RunFor(1);
    }
    // The last round tapped the shop button, so the shop's rows can be read now. The puppy must be
    // among them even though the line was not read to its end.
    const auto rows = ShopWindow::Instance()->GetObject().GetComponentsBelow<ShopItem>();
    EXPECT_TRUE(std::ranges::count(rows, &Kind("puppy"), &ShopItem::Entity));
}

TEST_F(LessonsInTurn, WhoGoesToTheManorsRoomsInsteadOfItsDoorHasFoundItToo) {
    LaunchWithLessons(8, {"lesson_manor"});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 150));
    // Takes the rooms button in place of the manor itself. Opening the rooms and coming back must
    // raise the count just the same.
    Play("wait 1\ntap invitation/box\nwait 1\ntap MainDisplay/rooms\nwait 1.5\nback\nwait 1");
    EXPECT_EQ(Tutorials::PlayCount(&Lesson("lesson_manor")), 1);
}

TEST_F(LessonsInTurn, ASnowmanWhoLeadsOnInPlaceOfOpeningAWindowEndsHisLessonToo) {
    LaunchWithLessons(14, {"lesson_snowman"});
    // Both changes come before the question, so the lesson meets the snowman in this state from
    // the start. Its end is read from Speaking falling to 0, not from a window.
    NamedThings::Entity("snowman")->StateChange(EntityState::UPGRADE);
    NamedThings::Entity("customer_santa")->ViewObjectDestroy();
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 90));
    Play("wait 1\ntap invitation/box\nwait 2");
    EXPECT_EQ(TextOf("Guide/line"), Language::Get("lesson_snowman_tap"));
    Play("tap snowman\nwait 1");
    EXPECT_EQ(Speaking(), 0);
}

TEST_F(LessonsInTurn, NoneBeginsUnderAFingerThatGoesOn) {
    LaunchWithLessons(5, {"lesson_market"});
    // Speaking is included so that a lesson counts as begun even before its question or line is
    // visible.
    auto hasBegun = [] { return IsAsked() || FindWidget("Guide/line") || Speaking() > 0; };
    // Taps every 0.4 for 30, about 75 times. The check comes before each tap, so a lesson that
    // slips into the gap between two taps is caught.
    for (double end = Clock::Now() + 30; Clock::Now() < end; RunFor(0.4)) {
        ASSERT_FALSE(hasBegun());
        TestInterface::TapBackground();
    }
    // A finger that is held and moved must hold the lesson back just as quick taps do. Only after
    // it is lifted may the lesson begin, within 4.
    Play("down 800 450\nmove 900 450\nwait 4");
    EXPECT_FALSE(hasBegun());
    Play("up\nwait 4");
    EXPECT_TRUE(hasBegun());
}

TEST_F(LessonsInTurn, ATouchThatIsNotWantedIsAnsweredOnce) {
    static std::string answers;
    // The handler is a template argument and so can't capture anything, which is why the log is
    // static. Each look_here sound adds a dot, so the length of the string is the number of
    // answers.
    AudioController::OnAudioRequested2D.Add<[](std::string_view sound, float) {
        if (sound == "look_here") answers += '.';
    }>();
    // Reads the log and empties it in one step, so each check covers only the touches since the
    // one before.
    auto answer = [] { return std::exchange(answers, {}); };
    TestLessons::arePlayed = true;
    Launch();
    Play("wait 4\ntap Guide/next\nwait 1\ntap Training/ok\ntap 1300 700");
    EXPECT_EQ(answer(), "") << "aimed before the new line came";
    // Two taps in a row on the wrong thing may give one dot, not two.
    Play("wait 1\nlook farmhouse\nwait 1\ntap farmhouse\ntap farmhouse");
    EXPECT_EQ(answer(), ".") << "in the world";
    Play("wait 1\ntap MainDisplay/shop");
    EXPECT_EQ(answer(), ".") << "on the interface";

    const double coins = Count("coins");
    RunFor(1);
    // Aims 0.7 above the bubble's origin. Unchanged coins show that the tap was answered with the
    // sound alone and collected nothing.
    WorldTouches::Tap(The("farmhouse").GetBubbleNode()->GetObject().Position() + Vector3(0, 0.7f, 0));
    RunFor(1);
    EXPECT_EQ(Count("coins"), coins);
    EXPECT_EQ(answer(), ".") << "also for a bubble";
    Play("look field:1\nwait 1\ntap field:1\nwait 1");
    EXPECT_TRUE(FindWidget("Collect/basket") || !TestInterface::OpenWindows().empty());
    EXPECT_EQ(answer(), "") << "what is wanted";
}

TEST_F(LessonsInTurn, WhoHasSownOrCanHarvestIsNotToldToSow) {
    for (bool hasSown : {false, true}) {
        SCOPED_TRACE(hasSown);
        LaunchWithLessons(2, {"carter", "first_order"});
        // One round sows the fields first, the other leaves a ripe one standing. Either way the
        // lesson must skip sowing and go straight to the line about sending.
        if (hasSown) Harvest(), Sow("wheat", All("field"));
        else ASSERT_TRUE(std::ranges::any_of(All("field"), &EntityProducer::IsReady));
        ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
        Play("wait 1\ntap invitation/box");
        ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/line"); }, 60));
        Play("wait 1\ntap order_board\nwait 1.5");
        EXPECT_EQ(TextOf("Guide/line"), Language::Get("first_order_send")) << "and the carter need not say who he is";
        Play("tap Board/send\nwait 1");
        EXPECT_EQ(TextOf("Guide/line"), Language::Get("first_order_sent"));
    }
}

TEST_F(LessonsInTurn, TheBushThatSheShowsStandsWhereOneCanBePlanted) {
    LaunchWithLessons(5, {"lesson_berries"});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 150));
    Play("wait 1\ntap invitation/box\nwait 4");
    const auto roots = Scenes::Roots(Scenes::ActiveName());
    const auto bush = std::ranges::find(roots, "BlueberryBush", &SceneObject::Name);
    ASSERT_NE(bush, roots.end());
    // The space is tested with the scarecrow's MapObject at the bush's position, so the answer
    // holds for a footprint of the scarecrow's size.
    auto* asSmall = NamedThings::Entity("scarecrow")->ViewGameObject()->GetComponent<MapObject>();
    EXPECT_TRUE(Map::CheckFreeSpace(asSmall, (*bush)->Position()));
}

TEST_F(LessonsInTurn, TheGazeboThatSheShowsIsThatOfHerQuest) {
    LaunchWithLessons(4, {"lesson_gazebo"});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 90));
    // Puts gazebo:3 in view before accepting, so that the lesson's choice can't pass merely
    // because the right one was already being looked at.
    Play("look gazebo:3\nwait 1\ntap invitation/box\nwait 4");
    const SceneObject* shown = FloatingGUI::GetTarget(&Lesson("lesson_gazebo"));
    ASSERT_TRUE(shown);

    QuestManager& quests = *QuestManager::Current();
    QuestData* quest = QuestDatabase::Instance()["where_they_danced"];
    quests.QuestBegin(quest);
    QuestActions* stage = quests.GetActive(quest)->Active();
    // Showing the first objective sets the pointer for this stage, which gives the quest's own
    // target to compare with the lesson's.
    stage->GetObjectives().at(0).Show();
    EXPECT_EQ(FloatingGUI::GetTarget(stage), shown);
}

TEST_F(LessonsInTurn, TheFirstTapOnWhatIsRubbedOrStrokedShowsItsFilmAndThenItsSheet) {
    LaunchWithLessons(7, {"film_rubbing", "film_stroking"});
    Buy("puppy", {8, 0, -13});
    for (const auto& [thing, sheet, film] :
         {std::tuple("overgrown_statue", "UIGarbageInterface", "swipe_choc"), {"puppy", "UITamagochi", "swipe_snow"}}) {
        // The film comes first and holds the sheet back until ok is tapped. On the second visit
        // the sheet must open at once, because the film has been seen.
        Play(Format("look {0}\nwait 1\ntap {0}\nwait 1.5", thing));
        EXPECT_EQ(TextOf("Training/title"), Language::Get(film));
        Play("tap Training/ok\nwait 1.5");
        EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre(sheet));
        Play(Format("back\nwait 1\ntap {0}\nwait 1.5", thing));
        EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre(sheet)) << "once";
        Play("back\nwait 1");
    }
}

TEST_F(LessonsInTurn, AThingWhoseFilmIsDueTakesNoTapWhileAnotherIsShown) {
    LaunchWithLessons(7, {"lesson_garbage", "film_rubbing"});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
    // While lesson_garbage speaks, a tap on the statue must neither start the film nor change the
    // line. After Stop, the same tap starts it.
    Play("wait 1\ntap invitation/box\nwait 4\ntap overgrown_statue\nwait 1.5");
    EXPECT_EQ(TextOf("Guide/line"), Language::Get("lesson_garbage_tap"));
    Lesson("lesson_garbage").Stop();
    Play("wait 1\ntap overgrown_statue\nwait 1.5");
    EXPECT_EQ(TextOf("Training/title"), Language::Get("swipe_choc"));
}

TEST_F(LessonsInTurn, TheStationIsShownWhileGuestsWaitThereUntilTheyAreLetIn) {
    Screen::SetSize({900, 1600});
    LaunchWithLessons(11, {"lesson_station"});
    ASSERT_TRUE(RunUntil([] { return IsAsked(); }, 60));
    Play("wait 1\ntap invitation/box\nwait 4");
    EXPECT_TRUE(FindWidget("Guide/line"));
    const Vector2 place = WorldTouches::ScreenPoint(NamedThings::Entity("tourist_station")->Position());
    // The limit of 225 is a quarter of the screen's width of 900, measured from the centre, so the
    // station has to be well inside the picture.
    EXPECT_LT(glm::distance(place, Vector2(Screen::Size()) / 2.f), 225) << "upright, and near the border";
    Play("tap tourist_station\nwait 2");
    EXPECT_FALSE(FindWidget("Guide/line"));
    EXPECT_EQ(Tutorials::PlayCount(&Lesson("lesson_station")), 1);

    // The first round leaves the tourists in town and the second removes them. Both times the
    // lesson must end by itself, unasked, with a count of 1.
    for (bool haveLeft : {false, true}) {
        SCOPED_TRACE(haveLeft ? "they have been in town" : "they are in town");
        RunFor(10);
        if (haveLeft)
            for (EntityTourist* guest : PlayerEntities::Current()->GetEntities<EntityTourist>().ToVector())
                guest->Destroy();
        const Tutorial& again = Begin("lesson_station");
        EXPECT_TRUE(RunUntil([&] { return Tutorials::PlayCount(&again) == 1; }, 15)) << "the next train is far";
        EXPECT_FALSE(IsAsked());
    }

    // The first one comes once the station has been seen.
    EntityTouristController& station = *EntityTouristController::Current();
    // Without jobs and with the lesson begun, nothing happens for 15. The timer of 5 then has to
    // bring the question.
    station.Job()->ClearJobs();
    Begin("lesson_station");
    RunFor(15);
    station.StartTimer(5);
    EXPECT_TRUE(RunUntil([] { return IsAsked(); }, 30));
}

TEST_F(LessonsInTurn, ATapDuringAFlightOfTheCameraCountsWhereItIsSeenAndEndsAShow) {
    Launch(3);
    const EntityBase& barn = *NamedThings::Entity("barn");
    // Starts 6 to the side of the barn, so the camera has a way to go and is still moving 0.2
    // after the show begins.
    WorldTouches::LookAt(barn.Position() + Vector3(6, 0, 0));
    ExShow::ShowObject(nullptr, barn.ViewGameObject());
    RunFor(0.2);
    ASSERT_TRUE(GameCamera::IsRestricted(GameCamera::Restrictions::Move)) << "it is on its way";
    // The point is taken in mid-flight, from where the barn is on the screen at that moment. The
    // tap must reach the barn despite the restricted camera, and end the show.
    WorldTouches::Tap(barn.Position() + Vector3(0, 0.5f, 0));
    RunFor(0.5);
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("UIStorage"));
    EXPECT_FALSE(ExShow::IsOn());
}
