/*
 * Plays the room windows by tapping widgets and letting game time pass, then checks progress,
 * stock and the pictures shown. The helpers follow the order the screens need: a room is opened
 * from the list, a step is tapped, a variant may be picked, and the choice is confirmed. Each of
 * them lets time run after a tap, since the next tap needs widgets that the last one brings up.
 * Other tests set up progress through the controller directly, or drive the room view and the room
 * data with no window.
 */
#include "engine/draw/Sprite.h"
#include "engine/ui/Image.h"
#include "game_steps/achievements/UIAchievementInterface.h"
#include "side_features/interiors/InteriorController.h"
#include "side_features/interiors/InteriorView.h"
#include "side_features/interiors/UIInterior.h"
#include "side_features/interiors/UIRoomList.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"
#include "support/TestVideos.h"
#include "ui/windows/GUIManager.h"

namespace {

using testing::ElementsAre;

// The manor's own rooms, with a rich player in them.
class RoomWindows : public PlayerTest {
protected:
    // The tests count from these amounts, so 50 + 2 gems means one present of 2. Passing fewer
    // coins makes money tight.
    void Start(double coins = 100'000) {
        StartPlayer(R"({ "use": "services/Pricing" }, )" +
                    TestInterface::With(R"({ "use": "windows/RoomList" }, { "use": "windows/Interior" },
                                           { "use": "windows/Achievements" }, { "use": "windows/Dialog" })"));
        Me().SetLevel(12);
        Give("coins", coins);
        Give("gems", 50);
        for (const char* goods : {"timber", "bolt", "brick", "cookie", "apple_pie", "wool"}) Give(goods, 50);
        TestInterface::Settle();
    }
    static const RoomData& Parlour() { return *InteriorData::GetRoom("manor_parlour"); }
    static InteriorController& Progress() { return *InteriorController::Current(); }
    static int Finished() { return Progress().GetFinishedCount(Parlour()); }

    // Goes right once at most, so the name must be that of the room the list shows first or of its
    // right neighbour.
    static void OpenRoom(std::string_view name = "Parlour") {
        GUIManager::OpenWindow<UIRoomList>();
        RunFor(1);
        if (TextOf("RoomList/name") != name) TapWidget("RoomList/right");
        RunFor(1);
        TapWidget("RoomList/show");
        RunFor(1);
    }
    static void TapStep() {
        TapWidget("steps/StepButton");
        RunFor(1);
    }
    static void TapVariant(int number) {
        TapWidget(Format("variants/Variant:{0}", number));
        RunFor(0.5);
    }
    static void Confirm() {
        TapWidget("Interior/confirm");
        RunFor(0.5);
    }
    // What each slot shows; a hidden one nothing.
    static std::vector<std::string> Picture(std::string_view window) {
        std::vector<std::string> shown;
        // Sprites are taken by name, so a picture from before a restart can be compared with a
        // later one; the order of the slots counts too.
        for (SceneObject* slot : WidgetAt(Format("{0}/pieces", window)).Children())
            if (const Sprite* sprite = slot->IsActive() ? slot->GetComponent<Image>()->GetSprite() : nullptr)
                shown.push_back(sprite->Name());
        return shown;
    }
};

}

TEST_F(RoomWindows, ARoomIsDecoratedByTouchFromTheFirstStepToTheLast) {
    TestVideos videos(9);
    Start();
    videos.Load();
    OpenRoom();
    int watched = 0;
    for (int step = 0; step < 10; ++step) {
        ASSERT_EQ(Finished(), step);
        TapStep();
        EXPECT_EQ(TextOf("confirm/label"), step < 2 ? "Clear away!" : "Do it!");
        // Where there is a choice of three, the number goes round with the step: step 4 takes 1 +
        // 4 % 3 = 2, step 5 takes 3. Step 7 takes 2, the sofa variant that asks for a video in the
        // test of refused payments, which fits the single video counted below.
        if (FindWidget("variants/Variant:3")) TapVariant(1 + step % 3);
        Confirm();
        if (!videos.PlayingTag().empty()) {
            EXPECT_EQ(videos.PlayingTag(), "room_variant");
            videos.End(true);
            ++watched;
        }
        RunFor(2.5);  // the present comes by itself
    }
    EXPECT_TRUE(Progress().IsFinished(Parlour()));
    EXPECT_EQ(watched, 1);
    EXPECT_EQ(Count("gems"), 50 + 2 + 3 + 5);
    EXPECT_EQ(Count("multitool"), 1);
    EXPECT_FALSE(FindWidget("steps/StepButton"));
    EXPECT_FALSE(FindWidget("Interior/way"));

    const std::vector<std::string> picture = Picture("Interior");
    EXPECT_EQ(picture.size(), 11u) << "all but what was cleared away";
    for (const std::string& name : picture) EXPECT_EQ(name.find("_v0"), std::string::npos) << name;
    Restart();
    TestInterface::Settle();
    OpenRoom();
    EXPECT_EQ(Picture("Interior"), picture);

    // Any piece may be changed for nothing, unless its variant is still locked.
    const double coins = Count("coins");
    TapWidget("Interior/remake");
    RunFor(1.5);
    TapWidget("steps/StepButton:2");
    RunFor(1);
    // The floor's variant depends on the rounds above, so it is read first and a different one is
    // tapped: 2 if it is v1, else 1.
    const std::string before = Progress().GetItemState("manor_parlour", "parlour_floor");
    TapVariant(before == "v1" ? 2 : 1);
    Confirm();
    RunFor(1);
    EXPECT_NE(Progress().GetItemState("manor_parlour", "parlour_floor"), before);
    EXPECT_EQ(Count("coins"), coins);
    EXPECT_TRUE(FindWidget("Interior/back")) << "still redecorating";
}

TEST_F(RoomWindows, AfterAPresentTheListOpensWhereAStepCanBePaid) {
    Start();
    // Answers at once that the present is collected, so that what follows a present can go on.
    InteriorController::OnCollectReward.Add<[](const ItemList&, Callback<> onCollected) { onCollected(); }>();
    OpenRoom("Kitchen");
    for (int step = 0; step < 3; ++step) {
        ASSERT_FALSE(FindWidget("RoomList"));
        TapStep();
        Confirm();
        RunFor(2.5);
    }
    EXPECT_EQ(TextOf("RoomList/name"), "Parlour");
}

TEST_F(RoomWindows, APresentComesOnceAlsoToWhoDoesNotWaitForIt) {
    Start();
    OpenRoom();
    // The wait comes before each tap and not after the last confirm, so the caller can leave half
    // a second after it without waiting for the present.
    auto finishSteps = [](int count) {
        for (int step = 0; step < count; ++step) {
            RunFor(1);
            TapStep();
            Confirm();
        }
    };
    finishSteps(3);
    TapWidget("Interior/close");
    RunFor(1);
    EXPECT_EQ(Count("gems"), 50 + 2);

    OpenRoom();
    finishSteps(3);
    // Two restarts tell a present that arrives late from one that is given at every start: the sum
    // must be 55 both times.
    for (int start = 0; start < 2; ++start) {
        Restart();
        RunFor(1);
        EXPECT_EQ(Count("gems"), 50 + 2 + 3);
    }
}

TEST_F(RoomWindows, ARefusedPaymentOrVideoChangesNothingAndTellsWhy) {
    TestVideos videos(1);
    // One amount for each of seven steps, 2350 in all. The nine items picked below make up those
    // steps, so the one left to try is the eighth, buildOrder[7].
    Start(120 + 180 + 350 + 400 + 450 + 400 + 450);
    Progress().TryStartRoom(Parlour().name);
    for (const char* cleared : {"parlour_junk", "parlour_webs", "parlour_bucket"})
        Progress().PickVariant(Parlour(), cleared, "");
    for (const char* built :
         {"parlour_walls", "parlour_window", "parlour_floor", "parlour_fireplace", "parlour_rug", "parlour_bookcase"})
        Progress().PickVariant(Parlour(), built, "v1");
    // Takes the presents due so far beforehand, so that none comes up between the taps. It stops
    // once the one for the present count of steps is collected.
    while (Progress().RewardAvailable(Parlour().name) && !Progress().RewardCollected(Parlour().name, Finished()))
        Progress().GiveReward(Parlour().name, {});
    OpenRoom();
    const auto state = Progress().GetRoomState(Parlour().name);

    TapStep();  // the sofa
    EXPECT_EQ(AllocationsIn([] { RunFor(0.5); }), 0u) << "preview";
    TapVariant(2);
    Confirm();
    EXPECT_TRUE(FindWidget("Dialog")) << "no video is there";
    EXPECT_EQ(videos.PlayingTag(), "");
    TapWidget("Dialog/buttons");
    RunFor(1);
    videos.Load();
    Confirm();
    // The false reports a video that was not watched to its end, so the state must stay as it was.
    videos.End(false);
    RunFor(1);
    EXPECT_EQ(Progress().GetRoomState(Parlour().name), state);

    Items().RemoveItem(ItemId("bolt"), Count("bolt"));
    TapVariant(3);
    Confirm();
    ASSERT_TRUE(FindWidget("Dialog")) << "bolts for gems?";
    TapWidget("Dialog/close");
    RunFor(1);
    EXPECT_EQ(Progress().GetRoomState(Parlour().name), state);
    // The variant counts as unlocked although the step was not paid for.
    EXPECT_TRUE(Progress().ItemVariantUnlock(Parlour().name, Parlour().buildOrder[7], "v3"));
    EXPECT_TRUE(FindWidget("Interior/confirm")) << "he may try again";
}

TEST_F(RoomWindows, TheyAndTheAchievementsLeadToEachOther) {
    Start();
    // Asked for with nothing to claim, the achievements give way to the rooms, but the button in
    // the list still leads to them.
    GUIManager::OpenWindow<UIAchievementInterface>();
    RunFor(1);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIRoomList")) << "there is nothing to claim";
    TapWidget("RoomList/achievements");
    RunFor(1);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIAchievementInterface"));
    TapWidget("Achievements/rooms");
    RunFor(1);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIRoomList"));
}

TEST_F(RoomWindows, TheLatestOfSeveralRoomsAskedForIsLoaded) {
    Start();
    // Static because the listener below is a template argument and cannot capture; cleared because
    // the list outlives the test.
    static std::vector<std::string> loaded;
    loaded.clear();
    auto& view = Build<InteriorView>(R"({ "use": "interiors/Room" })");
    view.OnRoomLoaded.Add<[](const RoomData& room) { loaded.push_back(room.name); }>();
    const RoomData& kitchen = *InteriorData::GetRoom("manor_kitchen");
    view.LoadRoom(Parlour());
    // The two frames give the first load time to begin, so the three requests after it come in the
    // middle. Of all four just the last may be reported.
    Frames(2);
    view.LoadRoom(kitchen);
    view.LoadRoom(Parlour());
    view.LoadRoom(kitchen);
    Frames(20);
    EXPECT_THAT(loaded, ElementsAre("manor_kitchen"));

    // One whose window goes away in the middle leaves the way free for others.
    auto& lost = Build<InteriorView>(R"({ "use": "interiors/Room" })");
    lost.LoadRoom(Parlour());
    Frames(2);
    view.LoadRoom(Parlour());
    // Goes away while its own load may still be under way; the waiting view must get its room all
    // the same.
    Destroy(&lost.GetObject());
    Frames(20);
    EXPECT_THAT(loaded, ElementsAre("manor_kitchen", "manor_parlour"));
}

TEST_F(RoomWindows, EveryVariantHasItsPictures) {
    Start();
    for (const std::string& name : InteriorData::roomList()) {
        const RoomData& room = *InteriorData::GetRoom(name);
        EXPECT_EQ(room.buildOrder.size(), 10u);
        // An item with two places needs two parts in each of its variants.
        for (const RoomItem& item : room.items)
            for (const ItemVariant& variant : item.variants)
                EXPECT_EQ(variant.parts.size(), item.places.size()) << item.name << variant.name;
        // Steps refer to items by name, so the names are looked up to catch one that no item
        // bears.
        for (const BuildStep& step : room.buildOrder) {
            EXPECT_TRUE(room.GetItem(step.majorAction.item)) << step.majorAction.item;
            for (const std::string& item : step.prerequisites) EXPECT_TRUE(room.GetItem(item)) << item;
            for (const BuildAction& action : step.minorActions) EXPECT_TRUE(room.GetItem(action.item)) << action.item;
        }
    }
}
