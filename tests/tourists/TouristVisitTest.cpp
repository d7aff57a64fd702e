/*
 * Follows tourists through whole visits: arrival by train, an order at an attraction, payment, the
 * stay, the reward, the present and the way home. GoTheWholeWay walks the full path once, calling
 * VisitAndPay for each of the two wishes, and can restart the game after each phase to prove that
 * every state is saved. The other tests break the path at one point, by a lost attraction, a
 * cancelled order, a move, a full store or a visit to a friend. Guest and attractions are mostly
 * fetched anew, as loading replaces them.
 */
#include "TouristsTest.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueData.h"
#include "tourists/tourists/BubblePresent.h"

namespace {

class TouristVisits : public TouristsTest {
protected:
    // The same tourist, after a restart as well as without one.
    void Phase() const {
        if (restarts) Restart();
    }
    // Takes the kind by name because a reference to the attraction would not outlive a restart. A
    // failed ASSERT leaves just this helper; the caller carries on.
    void VisitAndPay(const char* kind) {
        ASSERT_TRUE(SendTo(*Guest(), Find<EntityAttraction>(kind)));
        Phase();
        ASSERT_TRUE(IsInside(*Guest()));
        EXPECT_TRUE(Find<EntityAttraction>(kind).IsWaiting());
        double pips = Count("pip");
        Guest()->StartJob();
        Phase();
        EXPECT_TRUE(Find<EntityAttraction>(kind).IsWorking());
        // During the paid stay he has no view on the map; it returns when the stay is over.
        EXPECT_FALSE(Guest()->ViewObject());
        // The same 61 seconds pass either while the game is closed or while it runs, and both must
        // end the stay and pay the 5 pips.
        if (restarts) Restart(61);
        else Skip(61);
        RunFor(1.1);
        ASSERT_TRUE(Guest()->ViewObject());
        EXPECT_EQ(Count("pip"), pips + 5);
        EXPECT_EQ(Centre().TotalPlacesBooked(), 0);
        EXPECT_EQ(Guest()->Quest(), nullptr);
        Phase();
    }
    void GoTheWholeWay() {
        StartTrains(R"("mobs": [{ "Entity": 29000, "MaxCount": 1 }])");
        EXPECT_TRUE(Centre().Job()->GotJob());
        EXPECT_FALSE(Centre().ReleaseTourists(true)) << "the timer's window opens";
        Skip(5);
        ASSERT_TRUE(RunUntil([] { return Centre().GotArrived(); }));
        // Arrived but not yet at the platform: the call is accepted, but the player is told to
        // wait until the train stands.
        EXPECT_TRUE(Centre().ReleaseTourists(true));
        EXPECT_TRUE(Says("wait_button"));
        ASSERT_TRUE(AwaitTrain());
        Phase();
        ASSERT_TRUE(AwaitTrain());

        Centre().Vehicle()->OnTap();
        ASSERT_TRUE(RunUntil([] { return Guest() && Guest()->ViewObject(); }));
        ASSERT_EQ(Guest()->Requests().size(), 2u);
        ASSERT_TRUE(RunUntil([] { return Centre().Job()->GotJob(); }, 20));
        EXPECT_FALSE(TrainStands());
        EXPECT_EQ(Centre().Existing().size(), 1u);
        Phase();

        VisitAndPay("slide");
        // He has two wishes, so the present is not ready after the first visit and must be after
        // the second.
        EXPECT_FALSE(Guest()->IsPresentReady());
        VisitAndPay("swing");
        ASSERT_TRUE(Guest()->IsPresentReady());
        EXPECT_EQ(Bubbles::GetBubbles<BubblePresent>(Guest()->GetBubbleNode()).size(), 1u);

        ViewOf(*Guest()).OnTap();
        EXPECT_EQ(Count("plum"), 3);
        // The second tap comes before he has left and must not pay again: the count stays at 3
        // plums.
        ViewOf(*Guest()).OnTap();
        ASSERT_TRUE(RunUntil([] { return !Guest(); }, 30));
        EXPECT_EQ(Count("plum"), 3);
        EXPECT_TRUE(Centre().Existing().empty());
        EXPECT_TRUE(Book().ActiveQuests().empty());
    }

    bool restarts = false;
};

TEST_F(TouristVisits, OneGoesFromTheTrainThroughTwoAttractionsHomeAndPaysOnce) { GoTheWholeWay(); }

TEST_F(TouristVisits, EveryPhaseSurvivesARestart) {
    restarts = true;
    GoTheWholeWay();
}

TEST_F(TouristVisits, WhenHisAttractionGoesAnUnpaidOrderEndsAndAPaidOneStillPays) {
    StartTrains();
    Vector3 entrance = Centre().PreEntrancePoint();
    // Four cases: unpaid or paid, each with the slide destroyed in play or missing when the save
    // is loaded.
    for (bool paid : {false, true}) {
        for (bool duringRestart : {false, true}) {
            SCOPED_TRACE(Format("{0} {1}", paid, duringRestart));
            ASSERT_TRUE(SendTo(NewGuest(), Slide()));
            if (paid) Guest()->StartJob();
            double pips = Count("pip");
            if (duringRestart) {
                JsonObject farm = SavedSection("en");
                std::string text = farm.ToJson(), id = Format(R"("trg":{0})", Slide().ID());
                // Without this guard a changed save format would make replace throw on a position
                // of npos.
                ASSERT_NE(text.find(id), text.npos);
                // The order now points at an id that no entity has, as if the slide had vanished
                // between two sessions.
                text.replace(text.find(id), id.size(), R"("trg":64000)");
                LoadEntities(text);
            } else {
                Slide().Destroy();
            }
            EXPECT_EQ(Centre().TotalPlacesBooked(), 0);
            // A paid stay runs to its end without the building, so he reappears after the time has
            // passed; an unpaid one sends him out at once.
            if (paid) {
                EXPECT_FALSE(Guest()->ViewObject());
                Skip(61);
            }
            ASSERT_TRUE(RunUntil([] { return Guest()->ViewObject(); }));
            EXPECT_LT(Distance(*Guest(), entrance), 0.6f);
            EXPECT_EQ(Guest()->Quest(), nullptr);
            EXPECT_EQ(Count("pip"), pips + (paid ? 5 : 0));
            // The bool serves as the expected number: one fulfilled wish if he paid, none
            // otherwise.
            EXPECT_EQ(std::ranges::count_if(Guest()->Requests(), &EntityTourist::Request::IsComplete), paid);
            EXPECT_TRUE(Book().ActiveQuests().empty());
            Guest()->Destroy();
            // After a destroyed slide the next round needs a new one at the same place; after a
            // load it is still there.
            if (!Entities().GetEntity(&Kind("slide"))) Create("slide", {-6, 0, -6});
        }
    }
}

int rejections;
void CountRejection() { ++rejections; }

TEST_F(TouristVisits, HeLetsGoOfACancelledOrderWhoeverCancelsItAndStrollsOn) {
    StartTrains();
    EntityTourist& guest = NewGuest();
    Tasks::OnGlobalQuestReject.Add<&CountRejection>();
    for (bool inside : {false, true}) {
        rejections = 0;
        // The first round cancels while he is still walking, the second when he is already inside.
        if (inside) ASSERT_TRUE(SendTo(guest, Slide()));
        else guest.TakeQuest(&Slide());
        Book().QuestCancel(guest.Quest());
        EXPECT_EQ(guest.Quest(), nullptr);
        EXPECT_TRUE(guest.ViewObject());
        RunFor(1);
        EXPECT_EQ(rejections, 1);
        EXPECT_TRUE(Centre().GetAttached(Slide()).empty());
        EXPECT_TRUE(RunUntil([&] { return guest.GetUnit()->IsMoving(); }));
    }
    guest.TakeQuest(&Slide());
    // Keeps a handle to the first order, so the new one can be told from it after the switch.
    SharedOrder first = guest.Quest();
    guest.TakeQuest(&Swing());
    EXPECT_NE(guest.Quest(), first);
    // Taking a new order rejects the old one: the last round reset the count and added 1, and the
    // switch makes it 2.
    EXPECT_EQ(rejections, 2);
    EXPECT_TRUE(Centre().GetAttached(Slide()).empty());
    ASSERT_TRUE(RunUntil([&] { return IsInside(guest); }, 20));
    EXPECT_LT(Distance(guest, Swing().GetTargetPosition()), 0.6f);
}

TEST_F(TouristVisits, HeFollowsAnAttractionThatIsDraggedAway) {
    StartTrains();
    EntityTourist& guest = NewGuest();
    guest.TakeQuest(&Slide());
    RunFor(0.3);
    Slide().SetViewObjectPosition({-6, 0, 8});
    // Moving the view does not report the end of a drag, so the event is raised by hand to make
    // him change his route.
    Map::OnDragFinalize(&ViewOf(Slide()));
    RunFor(0.2);
    ASSERT_TRUE(guest.ViewObject()) << "turning is no arrival";
    ASSERT_TRUE(RunUntil([&] { return IsInside(guest); }, 20));
    // The slide's entrance lies 1.5 to the left of its position: -6 - 1.5 = -7.5.
    EXPECT_LT(Distance(guest, {-7.5, 0, 8}), 0.6f);

    Slide().SetViewObjectPosition({-6, 0, -6});
    // No drag event follows the second move, so his exit must be worked out from the slide's
    // current position.
    guest.Leave(false);
    EXPECT_LT(Distance(guest, {-7.5, 0, -6}), 0.6f) << "he comes out where it stands now";
}

TEST_F(TouristVisits, APresentThatDoesNotFitWaitsUntilItDoes) {
    StartTrains();
    NewGuest();
    ASSERT_TRUE(SendTo(*Guest(), Slide()));
    Guest()->StartJob();
    Skip(61);
    RunFor(1);
    ASSERT_TRUE(SendTo(*Guest(), Swing()));
    Guest()->StartJob();
    Skip(61);
    RunFor(1);
    // Fills the store so that the present cannot fit. The count must stay at 99 and the present
    // must remain available.
    Give("plum", 99);
    Guest()->TakePresent();
    EXPECT_EQ(Count("plum"), 99);
    EXPECT_TRUE(Book().ActiveQuests().empty());
    EXPECT_EQ(Guest()->CurrentEntityState(), EntityState::NONE);
    Items().RemoveItem(ItemId("plum"), 99);
    // The same call succeeds once there is room, and gives the full 3 plums.
    Guest()->TakePresent();
    EXPECT_EQ(Count("plum"), 3);
}

TEST_F(TouristVisits, AFriendsTouristPaysTheVisitorNothing) {
    StartTrains();
    VisitFriend();
    // The friend's town gets a slide and a station of its own for the guest to use.
    Create("slide", {-6, 0, -6});
    Create("station", {0, 0, 4});
    EntityTourist& guest = NewGuest();
    ASSERT_TRUE(SendTo(guest, Slide()));
    guest.StartJob();
    EXPECT_TRUE(Slide().IsWorking());
    Skip(61);
    ASSERT_TRUE(RunUntil([&] { return guest.ViewObject(); }));
    // The stay runs to its end as at home, but neither its pips nor the present's plums go to the
    // visitor.
    EXPECT_EQ(Count("pip"), 0);
    ViewOf(guest).OnTap();
    EXPECT_EQ(Count("plum"), 0);
    ReturnHome();
    EXPECT_TRUE(Centre().Existing().empty());
}

TEST_F(TouristVisits, StrollingAllocatesNothing) {
    StartTrains();
    NewGuest();
    ASSERT_TRUE(RunUntil([] { return Guest()->GetUnit()->IsMoving(); }));
    // Twenty frames of walking go by first, so the count below covers steady movement and not the
    // start of it.
    Frames(20);
    EXPECT_EQ(AllocationsIn([] { Frames(3); }), 0u);
}

}
