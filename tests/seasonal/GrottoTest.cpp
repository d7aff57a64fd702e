/*
 * Plays a creature's round of orders on a small map: it voices a wish, is fed, runs a display and
 * then gives its rewards and the next wish. The constructor of the fixture writes the tables,
 * Start opens the map from them, and Wake begins the quest and moves the creature into the state
 * where it asks. Gains reach a file-wide list through a listener, and Shown empties that list as
 * it reads it, so a check sees what has come since the last reading. A meal is given by a drag in
 * the window or, past the window, by PlayComplete.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleIcon.h"
#include "engine/anim/Animator.h"
#include "engine/system/Input.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/Tasks.h"
#include "seasonal/winter/EntityGrot.h"
#include "seasonal/winter/UIFeedGrot.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> shown;
// Spent items arrive here too, with a negative count, so a meal of two cakes is noted as "-2
// cake". The mark sets popups apart: one gem shown that way becomes "1 gems!".
void NoteGain(int id, double count, SceneObject*, DisplayType display, bool) {
    shown.push_back(Format("{0} {1}{2}", count, Item(id, 0).Name(), display == DisplayType::Popup ? "!" : ""));
}

// "yeti" likes cake, and is asked to try cake, tin and cake again while the quest "hunger" plays.
class Grotto : public MapObjectTest {
protected:
    Grotto() {
        HideData("tables/quests");
        Data("tables/quests/hunger.json",
             R"({ "id": 1, "Level": 9, "stages": [ { "children": [ { "tutorialActionPause": {} } ] } ] })");
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [ { "Key": "side", "quests": ["hunger"], "UseQuestPending": false } ] } })");
        ItemKind("cake");
        ItemKind("tin");
        std::string meals;
        for (int id = 0; std::string_view food : {"cake", "tin", "cake"})
            meals += Format(R"({ "ID": {0}, "Tasks": [{ "{1}": 2 }], "Rewards": [
                { "item": "coins", "count": 30, "Visibility": "Normal" }, { "item": "gems", "count": 1, "Visibility": "Hidden" },
                { "item": "experience", "count": 1, "Visibility": "Hidden" } ] },)",
                            id++, food);
        Data("tables/orders/meals.json", Format(R"({ "id": 31000, "PremadeQuests": [{0}] })", meals));
        // Tin is asked for but isn't among the accepted items, which makes the second order the
        // one that is spat out.
        EntityKind(
            "yeti",
            R"({ "behaviour": { "is": "EntityGrot", "generator": "meals", "activatedQuest": "hunger", "acceptedItems": ["cake"] },
            "prefab": "winter/Grotto", "components": { "MAP": { "Size": [3, 2, 3] } } })");
    }
    void Start() {
        StartOnMap(R"({ "use": "services/Pricing" }, { "use": "services/Bubbles" }, )" +
                   TestInterface::Alone(R"({ "use": "windows/FeedCreature" }, { "use": "windows/Dialog" })"));
        Create("yeti");
        Give("cake", 10);
        Give("tin", 10);
        TestInterface::Settle();
        // The list outlives a test, so it is emptied here, and the listener comes after the gifts
        // so that they aren't noted.
        shown.clear();
        Items().ItemUpdatedEventEnd.Add<&NoteGain>();
    }
    static void Wake() {
        QuestManager::Current()->QuestBegin(QuestDatabase::Instance()["hunger"]);
        Yeti().StateChange(EntityState::QUEST);
        RunFor(0.5);
    }
    static EntityGrot& Yeti() { return Find<EntityGrot>("yeti"); }
    static std::string Wish() { return Yeti().Quest() ? Yeti().Quest()->Tasks.at(0).Name() : ""; }
    static bool IsIn(std::string_view state) {
        return Yeti().GetViewComponentInChildren<Animator>()->CurrentState().IsName(state);
    }
    static bool HasBubble() {
        BubbleIcon* bubble = Yeti().GetViewComponentInChildren<BubbleIcon>();
        return bubble && bubble->IsActiveAndEnabled();
    }
    // Hiding the main interface and blocking clicks must go together, so asking about one also
    // checks the other.
    static bool IsShowing() {
        EXPECT_EQ(GUIManager::IsUIHidden("Main"), GameCamera::IsRestricted(GameCamera::Restrictions::Clicks));
        return GUIManager::IsUIHidden("Main");
    }
    static std::vector<std::string> Shown() { return std::exchange(shown, {}); }
};

TEST_F(Grotto, ItAsksOnlyWhileItsQuestPlaysAndEatsWhatItLikes) {
    Start();
    EXPECT_FALSE(Yeti().OnTap(true));
    Yeti().StateChange(EntityState::IDLE);
    QuestManager::Current()->QuestBegin(QuestDatabase::Instance()["hunger"]);
    EXPECT_TRUE(Yeti().OnTap(true));
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty()) << "awake, but without a wish";
    Wake();
    EXPECT_TRUE(HasBubble());

    EXPECT_TRUE(Yeti().OnTap(true));
    TestInterface::Settle();
    EXPECT_FALSE(FindWidget("FeedCreature/refuse"));
    TapWidget("FeedCreature/needs/tile");
    EXPECT_EQ(Count("cake"), 10) << "a tap is no drag";
    // The finger is lost in the middle of the drag and not lifted, which must not count as letting
    // go over the creature.
    Input::Press(CenterOf("FeedCreature/needs/tile"));
    Frames(2);
    Input::Move({30, 200});
    Frames(2);
    Input::LoseFingers();
    Frames(2);
    EXPECT_EQ(Count("cake"), 10) << "nobody has let go of it";
    DragWidget("FeedCreature/needs/tile", {30, 200});
    // The price of 2 and the reward of 30 coins are booked at once, while the listener hears of
    // the reward only when the display ends.
    EXPECT_EQ(Count("cake"), 8);
    EXPECT_EQ(Count("coins"), 30) << "also who leaves now has his reward";
    EXPECT_THAT(Shown(), ElementsAre("-2 cake"));
    EXPECT_TRUE(IsShowing());
    EXPECT_TRUE(IsIn("yes"));
    EXPECT_FALSE(HasBubble());

    // The display ends somewhere between 7 and 8.5 seconds after the meal.
    RunFor(7);
    EXPECT_THAT(Shown(), IsEmpty());
    RunFor(1.5);
    EXPECT_THAT(Shown(), ElementsAre("30 coins", "1 gems!", "1 experience"));
    EXPECT_FALSE(IsShowing());
    EXPECT_EQ(Wish(), "tin");
    EXPECT_TRUE(HasBubble());

    for (int meals = 0; meals < 2; ++meals) {
        Yeti().PlayComplete();
        RunFor(9);
    }
    EXPECT_FALSE(HasBubble()) << "it has had everything, and the display is back";
}

TEST_F(Grotto, WhatItSpitsOutIsNeverLostAndAViewThatGoesGivesTheMapBack) {
    Start();
    Wake();
    Yeti().PlayComplete();
    RunFor(9);
    Shown();
    // PlayComplete takes no food, so the two tins are removed by hand as the price: 10 - 2 = 8,
    // and the spitting out brings 10 again at once, though it is noted about five seconds later.
    Items().RemoveItem(ItemId("tin"), 2);
    Yeti().PlayComplete();
    EXPECT_EQ(Count("tin"), 10);
    EXPECT_TRUE(IsIn("no"));
    Shown();
    RunFor(5.2);
    EXPECT_THAT(Shown(), ElementsAre("2 tin"));

    EXPECT_TRUE(IsShowing());
    // Losing the view in mid-display must free the interface and note the outstanding rewards, or
    // the player would stay locked out of the map.
    Yeti().ViewObjectDestroy();
    RunFor(0.1);
    EXPECT_FALSE(IsShowing());
    EXPECT_THAT(Shown(), ElementsAre("30 coins", "1 gems!", "1 experience"));
    EXPECT_EQ(Wish(), "cake");

    // The book holds one order of it, whatever its views do.
    Yeti().ViewObjectCreate();
    EXPECT_EQ(Tasks::Current()->ActiveQuests(), std::vector{Yeti().Quest()});
    Yeti().ViewObjectDestroy();
    Yeti().PlayComplete();
    EXPECT_EQ(Count("coins"), 90);
    EXPECT_EQ(Shown().size(), 3u) << "unseen, it ends at once";
    EXPECT_FALSE(Yeti().Quest());

    Restart();
    EXPECT_EQ(Count("coins"), 90);
    EXPECT_EQ(Count("tin"), 10);
    EXPECT_FALSE(HasBubble()) << "an order that asks for nothing";
    EXPECT_FALSE(GUIManager::GetWindow<UIFeedGrot>()->Open(&Yeti()));
}

}
