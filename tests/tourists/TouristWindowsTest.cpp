/*
 * Drives the tourist windows as a player would, with taps, drags and dialogs, and checks both what
 * they show and what they change in the town. The main path leads from a tourist's window, where a
 * wish is chosen, to the attraction's window, where his order is dragged to him or his stay is cut
 * short. Other tests cover the train's window and the list of guests. The helpers call Settle
 * after each input, because windows open and close over several frames. Several tests let the town
 * change while a window, a dialog or a video is still open.
 */
#include "TouristsTest.h"
#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "support/TestVideos.h"
#include "tourists/windows/UITourist.h"
#include "tourists/windows/UITouristCenter.h"
#include "tourists/windows/UITouristCenterItem.h"
#include "tourists/windows/UITouristRequest.h"
#include "tourists/windows/UITouristTarget.h"
#include "tourists/windows/UITouristTargetItem.h"
#include "tourists/windows/UITouristTransport.h"
#include "ui/lists/GUIList.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/requests/GUIController.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "ui/windows/GUIManager.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Records the last target the shop was asked to show, so the test needs no shop window.
GUIController::ShopTarget shownInShop;
void OnShopAsked(const GUIController::ShopTarget& target) { shownInShop = target; }

class TouristWindows : public TouristsTest {
protected:
    using Texts = std::vector<std::string>;

    // Set in the constructor, which GoogleTest runs before SetUp and the test body, so the list is
    // in place when the game starts.
    TouristWindows() {
        windows = R"({ "use": "windows/Tourist" }, { "use": "windows/Attraction" }, { "use": "windows/TouristTrain" },
            { "use": "windows/TouristCentre" }, { "use": "windows/Dialog" })";
    }
    void Begin() {
        StartTrains();
        Settle();
    }
    static void TapOn(const EntityBase& entity) {
        ViewOf(entity).OnTap();
        Settle();
    }
    static void Press(std::string_view widget) {
        TapWidget(widget);
        Settle();
    }
    static void Agree() {
        const auto& buttons = WidgetAt("Dialog/buttons").Children();
        // Presses the first active button, skipping hidden ones. A dialog with at least one active
        // button must be open, because the result of the search is dereferenced unchecked.
        TapWidget(**std::ranges::find_if(buttons, &SceneObject::IsActive));
        Settle();
    }
    static void DragOut() {
        // The distance matters: a later test shows that a drag of 20 does not count as handing the
        // order over.
        DragWidget("feed/tile", Vector2(0, 200));
        Settle();
    }
    static SceneObject& Wish(const EntityTourist& tourist, std::string_view kind) {
        const auto& requests = tourist.Requests();
        auto wish = std::ranges::find(requests, &Kind(kind), [](const auto& request) { return request.Target.Get(); });
        // The position of a wish among the requests is also its row in the list. The tourist's
        // window must be open and the kind must be one of his wishes.
        return (*WidgetAt("Tourist/wishes").GetComponent<GUIList>())[int(wish - requests.begin())]->GetObject();
    }
    static void Choose(EntityTourist& tourist, std::string_view kind) {
        TapOn(tourist);
        TapWidget(Wish(tourist, kind));
        Settle();
    }
    // What an arrow points at.
    static bool IsShown(const EntityBase& entity) {
        return FloatingGUI::GetTarget(GameCamera::Instance()) == entity.ViewGameObject();
    }
    static int Places() { return WidgetAt("Attraction/places").GetComponent<GUIList>()->Count(); }
    // Counts active tiles, not children, because unused tiles may stay in the row while hidden.
    static int Tiles() { return int(std::ranges::count_if(WidgetAt("feed/tiles").Children(), &SceneObject::IsActive)); }
    // Brings the tourist inside and selects his place, which leaves the window ready for DragOut.
    void ServeAt(EntityAttraction& attraction, EntityTourist& tourist) {
        ASSERT_TRUE(SendTo(tourist, attraction));
        TapOn(attraction);
        Press("places/Place");
    }
};

}

TEST_F(TouristWindows, AWishLeadsToAFreeAttractionOrToWhatIsInTheWay) {
    Begin();
    EntityTourist &first = NewGuest(), &second = NewGuest(), &third = NewGuest();
    TapOn(first);
    EXPECT_EQ(TextOf("Tourist/title"), first.Name());
    EXPECT_EQ(TextOf(Format("Tourist/wishes/Wish:{0}", 3)), Language::Get("leave"));
    EXPECT_EQ(Wish(first, "slide").FindChild("room")->GetComponent<Text>()->GetText(), "0/1");
    // Remembered as the colour of a wish with room, to be compared with the same wish once the
    // slide is full.
    const Color free = Wish(first, "slide").GetComponent<Image>()->GetColor();
    TapWidget(Wish(first, "slide"));
    Settle();
    EXPECT_EQ(first.CurrentTarget(), &Slide());
    EXPECT_THAT(OpenWindows(), IsEmpty());

    TapOn(second);
    EXPECT_EQ(Wish(second, "slide").FindChild("room")->GetComponent<Text>()->GetText(), "1/1");
    EXPECT_NE(Wish(second, "slide").GetComponent<Image>()->GetColor(), free);
    TapWidget(Wish(second, "slide"));
    Settle();
    // A full slide gives the second guest no order. The camera's arrow points at the slide
    // instead, and the window closes.
    EXPECT_TRUE(IsShown(Slide()) && !second.Quest());
    EXPECT_THAT(OpenWindows(), IsEmpty());

    auto& other = Create<EntityAttraction>("slide", {-6, 0, 2});
    Choose(second, "slide");
    // With two slides, one full, the wish must find the free one and not stop at the first.
    EXPECT_EQ(second.CurrentTarget(), &other);

    GUIController::CallShop.AddOnce<&OnShopAsked>();
    Swing().Destroy();
    Choose(third, "swing");
    // No swing exists any more, so the wish leads to the shop with the swing's kind as its target.
    EXPECT_EQ(shownInShop, GUIController::ShopTarget(&Kind("swing")));
    EXPECT_THAT(OpenWindows(), IsEmpty());

    TapOn(third);
    // The row after the wishes sends him home, and does so after a confirmation.
    Press("Tourist/wishes/Wish:3");
    EXPECT_THAT(OpenWindows(), ElementsAre("UIDialog"));
    Agree();
    EXPECT_TRUE(third.IsGoingHome());
    // His window refuses to open for a tourist on his way home, and for an entity that is not a
    // tourist.
    EXPECT_FALSE(EntityWindowBase::Open<UITourist>(&third)->IsOpened());
    EXPECT_FALSE(EntityWindowBase::Open<UITourist>(&Slide())->IsOpened());
}

TEST_F(TouristWindows, TheOrderIsDraggedToHimAndTheTrainTakesHimHome) {
    Begin();
    EntityTourist& guest = NewGuest();
    ASSERT_TRUE(SendTo(guest, Slide()));
    // A second cost makes the order need two different items, so the drag has to check and take
    // both.
    guest.Quest()->Tasks.emplace_back(ItemId("pip"), 1);
    TapOn(Slide());
    Press("places/Place");
    // The button switches between two pages, which hold 2 tiles and 1, and a second press returns
    // to the first.
    EXPECT_EQ(Tiles(), 2);
    Press("feed/next");
    EXPECT_EQ(Tiles(), 1);
    Press("feed/next");
    EXPECT_EQ(Tiles(), 2);

    Give("gems", 100);
    Give("pip", 1);
    DragOut();
    ASSERT_THAT(OpenWindows(), ElementsAre("UITouristTarget", "UIDialog"));
    // He has the pip but no plum, so a dialog offers to buy what is missing. Closing it must take
    // neither gems nor the pip.
    Press("Dialog/close");
    EXPECT_FALSE(guest.Job()->GotJob());
    EXPECT_EQ(std::tuple(Count("gems"), Count("pip")), std::tuple(100, 1));

    Give("plum", 1);
    // A short drag falls back without starting the stay, even though everything needed is now in
    // store.
    DragWidget("feed/tile", Vector2(0, 20));
    EXPECT_FALSE(guest.Job()->GotJob());
    DragOut();
    EXPECT_TRUE(guest.Job()->GotJob());
    EXPECT_EQ(std::tuple(Count("plum"), Count("pip")), std::tuple(0, 0));
    EXPECT_FALSE(FindWidget("Attraction/feed"));
    Pass(10);
    Frames(2);
    EXPECT_EQ(TextOf("stay/time"), Language::SecToTime(guest.Job()->Timer()));
    // During the stay, a press on his place ends it early for gems, and his order goes with it.
    Press("places/Place");
    EXPECT_LT(Count("gems"), 100);
    EXPECT_FALSE(guest.Quest() || FindWidget("Attraction/stay"));

    ASSERT_TRUE(SendTo(guest, Swing()));
    GUIManager::CloseAllWindows();
    TapOn(Swing());
    Press("places/Place");
    // On the second page the dragged tile asks for a confirmation and then ends the order instead
    // of paying for it.
    Press("feed/next");
    DragOut();
    Agree();
    EXPECT_EQ(guest.CurrentTarget(), nullptr);
    EXPECT_FALSE(guest.Quest());
}

TEST_F(TouristWindows, ATapEndsTheStayOfOnlyTheOneWhomItMeant) {
    Begin();
    Give("plum", 2);
    TapOn(Slide());
    // A second place is bought so that two guests can stay at the slide together.
    Press("places/upgrade");
    Agree();
    GUIManager::CloseAllWindows();
    auto beginStay = [&]() -> EntityTourist& {
        EntityTourist& guest = NewGuest();
        EXPECT_TRUE(SendTo(guest, Slide()));
        guest.StartJob();
        return guest;
    };
    EntityTourist &first = beginStay(), &second = beginStay();
    Give("gems", 100);
    TapOn(Slide());
    RunFor(1);
    // Measured once and reused: each tap hits the same point on the screen, whoever holds the
    // place by then.
    const Vector2 place = CenterOf("places/Place");
    auto tap = [&] {
        // Goes through real input, with press and release some frames apart, since the timing of
        // taps is what is tested here.
        Input::Press(place);
        Frames(3);
        Input::Release();
        Frames(3);
    };
    tap();
    tap();
    // When the first stay ends, the second guest may move under the finger. The second tap must
    // not cost him his stay.
    EXPECT_TRUE(!first.Job()->GotJob() && second.Job()->GotJob()) << "a double tap";

    EntityTourist& third = beginStay();
    RunFor(1);
    // Ends the second guest's stay without a tap, which passes the place to the third just before
    // the player taps it.
    second.Job()->DoCurrentJob();
    Frames(3);
    tap();
    EXPECT_TRUE(third.Job()->GotJob()) << "the place has just become his";
    // Half a second later the change has been visible long enough, and the same tap ends his stay.
    RunFor(0.5);
    tap();
    EXPECT_FALSE(third.Job()->GotJob());
}

TEST_F(TouristWindows, APaymentMayBeAgreedToWhenTheWindowOrTheTouristHasGone) {
    Begin();
    Give("gems", 100);
    EntityTourist &patient = NewGuest(), &leaving = NewGuest(), &destroyed = NewGuest();
    // Each case names the guest, whether his stay must begin, and what happens between the
    // question and the answer.
    const std::tuple<EntityTourist*, bool, std::function<void()>> cases[] = {
        {&patient, true, [] { GUIManager::GetWindow<UITouristTarget>()->Close(); }},
        {&leaving, false, [&] { leaving.Leave(false); }},
        {&destroyed, false, [&] { destroyed.Destroy(); }},
    };
    for (const auto& [tourist, starts, happens] : cases) {
        const bool isGone = tourist == &destroyed;
        ServeAt(tourist == &patient ? Slide() : Swing(), *tourist);
        const double gems = Count("gems");
        DragOut();
        happens();
        Agree();
        // Gems are spent as long as the tourist exists, even if he is leaving; for a destroyed one
        // nothing may be bought.
        EXPECT_EQ(Count("gems") < gems, !isGone);
        // Reads as (starts or isGone) ? 0 : 1. The patient guest uses up the plum, the leaving one
        // leaves it in the store, and for the destroyed one none is bought.
        EXPECT_EQ(Count("plum"), starts || isGone ? 0 : 1) << "what was bought is his own";
        if (!isGone) EXPECT_EQ(tourist->Job()->GotJob(), starts);
        GUIManager::CloseAllWindows();
        Settle();
        // Removes the plum left over from the leaving guest, so the next case has to ask for a
        // purchase again.
        Items().RemoveItem(Stack("plum", Count("plum")));
    }
}

TEST_F(TouristWindows, OneVideoEndsTheStayThatItWasAskedFor) {
    Begin();
    const auto videos = Make<TestVideos>(3);
    videos->Load();
    EntityTourist& guest = NewGuest();
    auto stay = [&](EntityAttraction& attraction) {
        ASSERT_TRUE(SendTo(guest, attraction));
        TapOn(attraction);
        EXPECT_FALSE(FindWidget("Attraction/video"));
        Press("places/Place");
        Press("feed/return");
        guest.StartJob();
        // The stay was started directly and not through the window, so the window is refreshed by
        // hand to offer the video.
        GUIManager::GetWindow<UITouristTarget>()->Refresh();
        Settle();
        Press("Attraction/video");
        EXPECT_EQ(videos->PlayingTag(), "attraction");
    };
    stay(Slide());
    // A video broken off gives no reward: a message appears and the stay goes on.
    videos->End(false);
    EXPECT_TRUE(Says("ads_skipped") && guest.Job()->GotJob());
    EXPECT_EQ(videos->PlayingTag(), "");
    EXPECT_THAT(OpenWindows(), IsEmpty());
    TapOn(Slide());
    Press("Attraction/video");
    // The stay for which the video was started ends while it plays, and the same guest begins
    // another at the swing.
    guest.Job()->DoCurrentJob();
    ASSERT_TRUE(SendTo(guest, Swing()));
    guest.StartJob();
    videos->End(true);
    // The reward belonged to the stay at the slide, so finishing the video must leave the new one
    // running.
    EXPECT_TRUE(guest.Job()->GotJob());
}

TEST_F(TouristWindows, AnEmptyPlaceFindsWhoWishesToCome) {
    Begin();
    TapOn(Slide());
    Press("places/Place");
    // With nobody in town, the empty place opens the list of guests, whose line tells the player
    // what to wait for.
    EXPECT_THAT(OpenWindows(), ElementsAre("UITouristCenter"));
    EXPECT_EQ(TextOf("nobody/line"), Language::Get("tourist_nobody"));
    Skip(5);
    EXPECT_TRUE(AwaitTrain());
    Settle();
    EXPECT_EQ(TextOf("nobody/line"), Language::Get("tourist_train_waits"));
    EXPECT_FALSE(Says("attraction_nobody"));
    // Neither can be invited, as one is booked at the swing and the other is on his way home, so
    // the player gets a message.
    EntityTourist &busy = NewGuest(), &leaving = NewGuest();
    ASSERT_TRUE(SendTo(busy, Swing()));
    leaving.Leave(false);
    TapOn(Slide());
    Press("places/Place");
    EXPECT_THAT(OpenWindows(), ElementsAre("UITouristCenter"));
    EXPECT_TRUE(Says("attraction_nobody"));
    EntityTourist& free = NewGuest();
    TapOn(Slide());
    Press("places/Place");
    // One free guest is enough for the arrow to point at him and for the windows to close.
    EXPECT_TRUE(IsShown(free));
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

TEST_F(TouristWindows, WhatIsBoughtShowsAtOnceAndAfterARestart) {
    Begin();
    Give("plum", 2);
    // Reads the three limits through their windows: places at the slide, seats on the train and
    // room in town. They go from 1 to 2, from 2 to 4 and from 2 to 3.
    auto expectBought = [](bool isBought) {
        TapOn(Slide());
        EXPECT_EQ(Places(), isBought ? 2 : 1);
        TapOn(Centre());
        EXPECT_EQ(TextOf("seats/count"), isBought ? "4" : "2");
        Press("TouristTrain/guests");
        EXPECT_EQ(TextOf("TouristCentre/room"), isBought ? "0/3" : "0/2");
        GUIManager::CloseAllWindows();
        Settle();
    };
    expectBought(false);
    TapOn(Slide());
    Press("places/upgrade");
    Agree();
    // Checked while the window in which it was bought is still open, so it must have updated
    // itself.
    EXPECT_EQ(Places(), 2);
    TapOn(Centre());
    Press("seats/upgrade");
    Agree();
    EXPECT_EQ(TextOf("seats/count"), "4");
    Press("TouristTrain/guests");
    Press("TouristCentre/more");
    Agree();
    EXPECT_EQ(TextOf("TouristCentre/room"), "0/3");
    GUIManager::CloseAllWindows();
    Restart();
    Settle();
    // Runs the same readings after a restart to show that the upgrades come from the save.
    expectBought(true);
}

TEST_F(TouristWindows, ASecondLoadLeavesNoneOfTheirWindowsOpen) {
    Begin();
    NewGuest();
    // Entities are looked up inside the functions, because each round's reload replaces those of
    // the round before.
    const std::function<void()> windows[] = {
        [] { TapOn(*Guest()); },
        [] { TapOn(Slide()); },
        [] { TapOn(Centre()); },
        [] { GUIManager::OpenWindow<UITouristCenter>(); },
    };
    for (const auto& open : windows) {
        open();
        // Makes sure that a window really opened, or the check after the reload would pass without
        // testing anything.
        ASSERT_EQ(OpenWindows().size(), 1u);
        SaveAndReload();
        EXPECT_THAT(OpenWindows(), IsEmpty());
    }
}

TEST_F(TouristWindows, TheTrainsWindowGoesWithItsTimerAndNeedsACentre) {
    Begin();
    TapOn(Centre());
    EXPECT_EQ(TextOf("arrival/time"), Language::SecToTime(Centre().Job()->Timer()));
    Skip(5);
    // Once the timer has run out, the window closes by itself within two seconds.
    EXPECT_TRUE(RunUntil([] { return OpenWindows().empty(); }, 2));
    GUIManager::OpenWindow<UITouristTransport>();
    Settle();
    // Opened again without a timer, it has no time to show and nothing to speed up; a line of text
    // takes their place.
    EXPECT_FALSE(FindWidget("arrival/time") || FindWidget("arrival/speedUp"));
    const auto expectLine = [](std::string_view key) {
        // The line is not updated at once, so more than a second passes before it is read.
        RunFor(1.1);
        EXPECT_EQ(TextOf("arrival/arriving"), Language::Get(key));
    };
    expectLine("wait_button");
    ASSERT_TRUE(AwaitTrain());
    expectLine("tourist_train_waits");
    // Two guests fill the room of 2, so the reason for waiting changes from the train to the lack
    // of space.
    NewGuest();
    NewGuest();
    expectLine("tourist_capacity");
    // With the drop cleared, no timer runs and nobody waits on the train, which is the remaining
    // state of the line.
    Centre().Job()->ClearDrop();
    expectLine("tourist_train_arriving");
    // A timer that starts while the window is open must bring the time back and remove the line.
    Centre().StartTimer(60);
    Pass(1);
    Frames(2);
    EXPECT_EQ(TextOf("arrival/time"), Language::SecToTime(Centre().Job()->Timer()));
    EXPECT_FALSE(FindWidget("arrival/arriving"));
    Centre().Destroy();
    Settle();
    EXPECT_THAT(OpenWindows(), IsEmpty());
    // Without a centre, neither the train's window nor the list may open.
    EXPECT_FALSE(GUIManager::OpenWindow<UITouristTransport>()->IsOpened());
    EXPECT_FALSE(GUIManager::OpenWindow<UITouristCenter>()->IsOpened());
}

TEST_F(TouristWindows, ALongListKeepsEachTimerInItsRowAndLeadsToHim) {
    Begin();
    std::vector<EntityTourist*> guests;
    while (guests.size() < 12) guests.push_back(&NewGuest({float(guests.size()) - 6, 0, 0}));
    // This guest is already leaving and must not be counted, so the room reads 12 and not 13. The
    // 12 may exceed the limit of 2 because they were created directly.
    NewGuest().Leave(false);
    // The first and the last guest start 5 seconds apart, so a timer shown in the wrong row would
    // have a different text.
    for (int i : {0, 11}) {
        guests[size_t(i)]->TakeQuest(i ? static_cast<ITouristTarget*>(&Swing()) : &Slide());
        guests[size_t(i)]->StartJob();
        Pass(5);
    }
    GUIManager::OpenWindow<UITouristCenter>();
    Settle();
    EXPECT_EQ(TextOf("TouristCentre/room"), "12/2");
    auto expectOwnTimers = [&] {
        int rows = 0;
        for (auto* row : WidgetAt("TouristCentre/guests").GetComponentsBelow<UITouristCenterItem>()) {
            const auto* tourist = row->Data().As<EntityTourist>();
            // The pool may hold rows that currently have no tourist.
            if (!tourist) continue;
            ++rows;
            const int seconds = tourist->Job()->Timer();
            EXPECT_EQ(row->GetObject().FindChild("face/timer")->GetComponent<Text>()->GetText(),
                      seconds ? Language::SecToTime(seconds) : "");
        }
        // Guards against a loop that found no filled rows and so compared nothing.
        EXPECT_GT(rows, 3);
    };
    expectOwnTimers();
    DragWidget("TouristCentre/guests", Vector2(0, 300));
    // Dragging the list must scroll it and not count as a tap on the row under the finger.
    EXPECT_THAT(OpenWindows(), ElementsAre("UITouristCenter"));
    auto& list = *WidgetAt("TouristCentre/guests").GetComponent<PooledScrollPanel>();
    // Scrolling to the end gives the rows to other guests, and each must then show the timer of
    // its new one.
    list.ScrollTo(11);
    Pass(1);
    Frames(2);
    expectOwnTimers();

    TapWidget(
        list.Find([&](const RowData& data) { return data.As<EntityTourist>() == guests[11]; }, true)->RowObject());
    Settle();
    // He is busy, so his row leads to the swing and its window.
    EXPECT_TRUE(IsShown(Swing()));
    EXPECT_THAT(OpenWindows(), ElementsAre("UITouristTarget"));
    GUIManager::OpenWindow<UITouristCenter>();
    Settle();
    // The panel found earlier is used again after the window was closed and reopened, which relies
    // on the window keeping it.
    TapWidget(list.Find([&](const RowData& data) { return data.As<EntityTourist>() == guests[5]; }, true)->RowObject());
    Settle();
    // This guest has no order, so his row leads to him and opens his own window.
    EXPECT_TRUE(IsShown(*guests[5]));
    EXPECT_THAT(OpenWindows(), ElementsAre("UITourist"));
}
