/*
 * Covers the tourist centre: the cycle of its train, the registry of attractions and bookings, the
 * bubbles above an attraction and the carriages. The cycle runs from a timer job, through an
 * arrival that holds a drop, to a release that starts the next timer; BringTrain and Release drive
 * these two halves. The tests skip time rather than wait, then run frames until the expected state
 * shows. Upgrades are taken directly, without a window or a price.
 */
#include "TouristsTest.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/anim/Animator.h"
#include "tourists/tourists/Carriage.h"

namespace {

using testing::ElementsAre;

std::vector<std::string> story;
// A plus marks a booking and a minus a release, so the order of events can be compared as one
// list. The cast to a reference throws if a spot is not an entity.
void NoteBooked(EntityTourist&, ITouristSpot& spot) { story.push_back("+" + dynamic_cast<EntityBase&>(spot).Name()); }
void NoteFreed(EntityTourist&, ITouristSpot& spot) { story.push_back("-" + dynamic_cast<EntityBase&>(spot).Name()); }

class TouristCentre : public TouristsTest {
protected:
    static bool BringTrain() {
        Skip(10'000);
        return AwaitTrain();
    }
    static bool Release() {
        // The result of the call is ignored on purpose of the check below it: success here means
        // that the next timer runs within 40 seconds.
        Centre().ReleaseTourists(true);
        return RunUntil([] { return Centre().Job()->GotJob(); }, 40);
    }
    static int InTown(std::string_view kind) { return Entities().CountOf(&Kind(kind)); }
    static int Shown() {
        // The train owns more carriages than it shows, so the active ones are counted instead of
        // the size of the list.
        return int(std::ranges::count_if(Centre().Vehicle()->Carriages(),
                                         [](const Carriage* carriage) { return carriage->GetObject().IsActive(); }));
    }
};

TEST_F(TouristCentre, BringsTheKindsThatMayComeWhileThereIsRoom) {
    // At the starting level, guest and lady may come, while the last two entries wait for level 6
    // and for a building. Two seats then bring one of each, although three guests would be
    // allowed.
    StartTrains(R"("mobs": [{ "Entity": 29000, "MaxCount": 3 }, { "Entity": 29001, "MaxCount": 1 },
        { "Entity": 29000, "Level": 6 }, { "Entity": 28999, "PlayerGot": ["homes"] }])");
    ASSERT_TRUE(BringTrain());
    ASSERT_TRUE(Release());
    EXPECT_EQ(InTown("guest"), 1);
    EXPECT_EQ(InTown("lady"), 1) << "those who are not in town yet come first";

    ASSERT_TRUE(BringTrain());
    // With the town full, the call still returns true but shows a message, and the arrivals stay
    // on the train.
    EXPECT_TRUE(Centre().ReleaseTourists(true));
    EXPECT_TRUE(Says("tourist_capacity"));
    EXPECT_TRUE(Centre().GotArrived());
    Centre().Capacity.TryUpgrade(nullptr, {}, {}, false);
    EXPECT_FALSE(Centre().GotArrived()) << "an upgrade lets them out";
    ASSERT_TRUE(RunUntil([] { return Centre().Job()->GotJob(); }, 40));
    // The upgrade raised the room from 2 to 3, so one more enters. The lady is at her maximum of
    // 1, which makes it a second guest.
    EXPECT_EQ(InTown("guest"), 2);
    EXPECT_EQ(Centre().Existing().size(), 3u);

    Restart();
    EXPECT_EQ(Centre().Capacity.Level(), 1);
    EXPECT_EQ(Centre().Existing().size(), 3u);
}

TEST_F(TouristCentre, NoTrainComesBeforeItsLevel) {
    StartTrains(R"("mobs": [])", R"("Repairable": { "isRepairable": true, "hiddenBeforeUnlocked": true,
        "repairingDataPacks": [{ "maxCount": -1, "repairedRequired": { "RequiredLevel": 6 } }] })");
    Skip(100);
    RunFor(1);
    EXPECT_FALSE(Centre().ViewGameObject()->IsActive());
    EXPECT_FALSE(Centre().Job()->GotJob() || Centre().GotArrived());
    Me().SetLevel(6);
    // The event is raised by hand after the level is set; the view and the timer are expected to
    // follow at once, without a frame in between.
    Player::OnLevelUp(Me());
    EXPECT_TRUE(Centre().ViewGameObject()->IsActive());
    EXPECT_TRUE(Centre().Job()->GotJob());
    Skip(6);
    EXPECT_TRUE(AwaitTrain());
}

TEST_F(TouristCentre, ADropAndATimerInOneSaveLeaveTheDrop) {
    StartTrains();
    Centre().Job()->SetDrop({Item(Item::ExperienceID(), 1)});
    // The record is taken while a drop and a running timer exist together. On loading, the drop
    // has to win, or the waiting tourists would be replaced by a new wait.
    JsonObject record = Centre().Serialize();
    ASSERT_TRUE(Centre().Job()->GotJob());
    Centre().Deserialize(record);
    EXPECT_TRUE(Centre().GotArrived());
    EXPECT_FALSE(Centre().Job()->GotJob());
}

TEST_F(TouristCentre, ItsRegistryKnowsTheSpotsOfItsOwnPlayerAndWhoBookedThem) {
    StartTrains();
    EntityTouristController::OnSpotBooked.Add<&NoteBooked>();
    EntityTouristController::OnSpotFreed.Add<&NoteFreed>();
    EntityTourist &guest = NewGuest(), &lady = Create<EntityTourist>("lady");
    story.clear();
    Centre().TouristBook(guest, Slide());
    Centre().TouristBook(guest, Swing());
    Centre().TouristBook(lady, Swing());
    // Booking the swing for a guest who holds the slide frees the slide first, so one tourist
    // never counts twice: three bookings and one release leave two places taken.
    EXPECT_THAT(story, ElementsAre("+slide", "-slide", "+swing", "+swing"));
    EXPECT_EQ(Centre().TotalPlacesBooked(), 2);
    EXPECT_TRUE(Centre().IsSpotFull(Swing()));
    EXPECT_FALSE(Centre().IsSpotFull(Slide()));
    // The second argument is the spot to leave out. With the swing excluded the slide remains;
    // once the swing is destroyed, excluding the slide leaves nothing.
    EXPECT_EQ(Centre().GetRandomSpot(guest, &Swing()), &Slide());

    Swing().Destroy();
    EXPECT_EQ(Centre().GetRandomSpot(guest, &Slide()), nullptr);
    Centre().TouristFree(guest);
    // Still four entries: neither destroying the booked swing nor freeing a guest whose spot is
    // gone reports a release, yet the booked total drops to 0.
    EXPECT_EQ(story.size(), 4u);
    EXPECT_EQ(Centre().TotalPlacesBooked(), 0);
    EXPECT_EQ(Centre().GetInfo(&Kind("swing"))->Existing.size(), 0u);

    Me().SetLevel(2);
    EXPECT_TRUE(Centre().GetPossibleTargets().empty());
    EntityTouristController* own = &Centre();
    VisitFriend();
    Create("swing", {6, 0, -6});
    Create("guest");
    EXPECT_EQ(EntityTouristController::Current(), own);
    // The swing and guest made in the friend's town must not enter the registry of the player's
    // own centre, which keeps its two tourists and no swing.
    EXPECT_EQ(own->Existing().size(), 2u);
    EXPECT_EQ(own->GetInfo(&Kind("swing"))->Existing.size(), 0u);
}

TEST_F(TouristCentre, AnAttractionGrowsByItsUpgradesAndTellsWhatGoesOnInside) {
    StartTrains();
    auto group = [] {
        // A group that is already being removed counts as none, so a bubble on its way out does
        // not disturb the comparison.
        BubbleGroup* shown = Slide().GetBubbleNode()->GroupGetActive();
        return shown && !shown->IsRemoved() ? shown->Key().Name() : "";
    };
    auto& upgrades = *Slide().GetData<ComponentUpgradesData>();
    // Capacity is read before each upgrade is taken: 1, 2 and 3, then 1 again after the third
    // upgrade. It therefore comes from the upgrade's data and not from the number bought.
    for (int capacity : {1, 2, 3, 1}) {
        EXPECT_EQ(Slide().GetCapacity(), capacity);
        if (upgrades.NextUpgrade()) upgrades.TakeUpgrade(upgrades.NextUpgrade(), true);
    }
    for (int level : {2, 5}) {
        EntityAttraction& older = Create<EntityAttraction>("swing", {6, 0, 12});
        JsonObject record = older.Serialize();
        record.Set("c", JsonObject{{"l", level}});
        older.Deserialize(record);
        // A saved level of 2 continues with index 2. Level 5 lies beyond the last upgrade and
        // gives -1, meaning that none is left.
        EXPECT_EQ(older.GetData<ComponentUpgradesData>()->NextUpgradeIndex(), level == 2 ? 2 : -1);
        older.Destroy();
    }

    EXPECT_EQ(group(), "z");
    EntityTourist &guest = NewGuest(), &lady = Create<EntityTourist>("lady");
    ASSERT_TRUE(SendTo(guest, Slide()));
    RunFor(1);
    EXPECT_EQ(group(), "task");
    Slide().RefreshBubble();
    // Refreshing by hand while a bubble is shown must not add a second one for the same guest.
    EXPECT_EQ(Slide().GetBubbleNode()->GroupGetActive()->Count(), 1);
    guest.StartJob();
    RunFor(1);
    EXPECT_EQ(group(), "");
    // The slide is back at capacity 1 and occupied by the paid guest, but the lady's unpaid order
    // is enough to bring the task bubble back.
    lady.TakeQuest(&Slide());
    RunFor(1);
    EXPECT_EQ(group(), "task");
    lady.Leave(false);
    Skip(61);
    RunFor(1);
    EXPECT_EQ(group(), "z");
}

TEST_F(TouristCentre, TheTrainsCarriagesTrailItAndGrowWithWhatItBrings) {
    StartTrains();
    Train& train = *Centre().Vehicle();
    EXPECT_EQ(Shown(), 0);
    ASSERT_TRUE(BringTrain());
    RunFor(1);
    EXPECT_EQ(Shown(), 2);
    Centre().SpawnCount.TryUpgrade(nullptr, {}, {}, false);
    // A seat bought while the train stands shows no new carriage yet; the third one appears on the
    // next trip.
    EXPECT_EQ(Shown(), 2);

    train.Carriages()[0]->OnTap();
    EXPECT_FALSE(Centre().GotArrived());
    ASSERT_TRUE(RunUntil([] { return Centre().Job()->GotJob() && !Shown(); }, 40));
    // Tapping a carriage while the train is away must leave the running timer as it is.
    train.Carriages()[0]->OnTap();
    EXPECT_TRUE(Centre().Job()->GotJob());

    Skip(10'000);
    ASSERT_TRUE(RunUntil([] { return Shown() == 3; }));
    for (int i = 0; i < 8; ++i) {
        Frames();
        for (size_t later : {1, 2}) {
            auto place = [&](size_t carriage) { return train.Carriages()[carriage]->GetObject().Position(); };
            // Measured in eight successive frames, since the gap has to hold while the train moves
            // and not just at its stop.
            EXPECT_NEAR(glm::distance(place(later), place(later - 1)), 2.14, 0.01);
            EXPECT_GT(place(later).x, place(later - 1).x) << "behind, also when the train comes from its other end";
        }
    }
    // The train must still be under way here, or the allocation count would say nothing about
    // moving carriages.
    ASSERT_FALSE(train.Available());
    EXPECT_EQ(AllocationsIn([] { Frames(3); }), 0u);
    Frames(1, 0);
    EXPECT_EQ(train.GetObject().GetComponentBelow<Animator>()->GetFloat("Speed"), 0) << "no time, no speed";
}

}
