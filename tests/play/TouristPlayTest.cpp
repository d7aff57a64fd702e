/*
 * Plays the tourist trade from the arriving train to the guest who leaves. A tap on the centre,
 * once its vehicle is there and available, starts a job, and the guests are then found in the
 * controller's list. Entertain takes a guest through one wish and tidies the screen, so it can be
 * called again for the next. The second test lets trains come at the highest levels until the list
 * is as long as the capacity.
 */
#include "economy/production/ComponentJobQueueData.h"
#include "play/PlayTest.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/tourists/Train.h"

namespace {

class TouristPlay : public PlayTest {
protected:
    static const std::vector<Ref<EntityTourist>>& Guests() { return EntityTouristController::Current()->Existing(); }
    // He walks, and somebody may step before him.
    void TapUntil(const EntityTourist& guest, const std::function<bool()>& succeeded) {
        // The condition is asked before a tap, so one that already holds costs none, and five
        // misses are the limit.
        for (int tries = 0; tries < 5 && !succeeded(); ++tries) TapOn(guest);
        ASSERT_TRUE(succeeded());
    }
    // The first wish that is left: he is sent there, served by dragging, and his stay ends for gems.
    void Entertain(EntityTourist& guest) {
        TapUntil(guest, [] { return FindWidget("Tourist") != nullptr; });
        Play("tap Tourist/wishes/Wish:1\nwait 1");
        // Both halves are needed: the tasks are read from his quest below, and he counts as inside
        // once he has no view object.
        ASSERT_TRUE(RunUntil([&] { return guest.Quest() && !guest.ViewObject(); }, 90));
        for (const QuestTask& task : guest.Quest()->Tasks)
            Play(Format("give {0} {1}", task.Data()->Name(), task.Count()));
        // With no view object he can't be tapped himself, so the tap goes to where he is.
        TapOn(*guest.CurrentTarget());
        Play("tap Attraction/places/Place:1\nwait 1\ndrag feed/tile Attraction/places/Place:1\nwait 1");
        ASSERT_TRUE(guest.Job()->GotJob());
        Play("tap Attraction/places/Place:1\nwait 1");
        EXPECT_TRUE(guest.ViewObject());
        Tidy();
    }
};

}

TEST_F(TouristPlay, AGuestSeesTwoAttractionsAndLeavesAPresent) {
    Launch(14);
    Buy("carousel", {8, 0, -13});
    Buy("swing_boat", {4, 0, -13});
    Skip(1000);
    RunFor(1.1);
    Unwrap("carousel");
    Unwrap("swing_boat");
    const auto& centre = *EntityTouristController::Current();
    ASSERT_TRUE(RunUntil([&] { return centre.GotArrived() && centre.Vehicle()->Available(); }, 60));
    TapOn(centre);
    ASSERT_TRUE(RunUntil([&] { return centre.Job()->GotJob(); }, 30));

    Ref<EntityTourist> guest = Guests().at(0);
    // One wish for each of the two attractions bought above, hence two calls of Entertain.
    ASSERT_EQ(guest->Requests().size(), 2u);
    Entertain(*guest);
    Entertain(*guest);
    ASSERT_TRUE(guest->IsPresentReady());
    TapUntil(*guest, [&] { return guest->CurrentEntityState() == EntityState::ATTACK; });
    // The Ref turns empty when the entity is gone, which is how his departure is seen.
    EXPECT_TRUE(RunUntil([&] { return !guest; }, 120));
}

TEST_F(TouristPlay, TheLargestTownFillsUpBeforeTheFirstAttraction) {
    Launch(11);
    auto& centre = *EntityTouristController::Current();
    centre.Capacity.SetLevel(centre.Capacity.MaxLevel());
    centre.SpawnCount.SetLevel(centre.SpawnCount.MaxLevel());
    // A seat that chance gives to a kind which is complete stays empty.
    for (int trains = 0; trains < 5 && Guests().size() < centre.Capacity.Value(); ++trains) {
        ASSERT_TRUE(RunUntil([&] { return centre.GotArrived() && centre.Vehicle()->Available(); }, 60));
        TapOn(centre);
        ASSERT_TRUE(RunUntil([&] { return centre.Job()->GotJob(); }, 60));
        // Passes the pause between two trains, or the wait for the next one could run out of time.
        Skip(centre.ArriveCooldown);
    }
    EXPECT_EQ(Guests().size(), centre.Capacity.Value());
}
