/*
 * Checks that what the player sees of his gains agrees with what he owns. Counters are fed by
 * flying particles, so they lag behind the store and are compared only after the particles have
 * landed. The level window has rules of its own: it waits for a sweep to end, withstands hasty
 * taps and comes once for a level.
 */
#include "economy/experience/PlayerExperience.h"
#include "play/PlayTest.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "ui/bars/UIExpSlider.h"
#include "ui/counters/ResourceIndicator.h"
#include "ui/drops/AttractedParticles.h"
#include "ui/windows/GUIManager.h"
#include "windows/level_up/UILevelUpInterface.h"

namespace {

int levelWindows = 0;
// The cast gives null for other windows, so the comparison adds 1 for a level window and 0 for the
// rest.
void CountLevelWindow(WindowBase& window) { levelWindows += dynamic_cast<UILevelUpInterface*>(&window) != nullptr; }

class GainsPlay : public PlayTest {
protected:
    void ExpectCountersOnTheStoredAmounts() {
        RunFor(6);
        // Tidy stands between two waits, so that particles in flight before it and those started
        // after it both have time to land.
        Tidy();
        RunFor(6);
        EXPECT_EQ(AttractedParticles::TotalParticles(), 0);
        for (const char* item : {"coins", "gems"})
            EXPECT_EQ(WidgetAt<ResourceIndicator>(Format("money/{0}", item)).Value(), Count(item)) << item;
        EXPECT_EQ(WidgetAt<UIExpSlider>("MainDisplay/experience").Value(), Count("experience"));
        EXPECT_EQ(TextOf("MainDisplay/experience/level"), ToText(Level()));
        const int wheat = ItemDatabase::Instance()["wheat"]->id;
        EXPECT_EQ(DropAnimator::Instance()->GetIndicator(wheat)->Value(),
                  PlayerItems::Current()->GetStorage(wheat).CurrentAmount());
    }
};

TEST_F(GainsPlay, ASweepWithALevelUpAndALoadInMidFlightLeaveEveryCounterRight) {
    Launch();
    WindowBase::OnOpened.Add<&CountLevelWindow>();
    // Two points short of the level: if 20 are needed, 18 are given, and the harvest must bring
    // the rest.
    Play(Format("give experience {0}\nwait 2", PlayerExperience::MaxExp() - 2));
    Harvest();
    ExpectCountersOnTheStoredAmounts();
    EXPECT_EQ(Level(), 2);
    EXPECT_EQ(levelWindows, 1);

    // Saved before the items are added, so the load takes back four of each while their particles
    // are still flying.
    ASSERT_TRUE(Player::Current()->Save(true));
    for (const char* item : {"coins", "experience", "wheat"})
        PlayerItems::Current()->AddItem(Item(ItemDatabase::Instance()[item], 4), nullptr, ProcessMethod::NoCheck);
    Frames(20);
    Player::Current()->Load();
    ExpectCountersOnTheStoredAmounts();
    EXPECT_EQ(levelWindows, 1);
}

TEST_F(GainsPlay, ALevelReachedAmidASweepIsCelebratedAfterIt) {
    Launch(3);
    // Only the first field is harvested, which leaves the sweep unfinished while the experience
    // arrives.
    Play("tap field\nwait 1.5\ndrag Produce/tile field\nwait 0.5");
    Play(Format("give experience {0}\nwait 15", PlayerExperience::MaxExp()));
    EXPECT_FALSE(FindWidget("LevelUp/take")) << "the basket waits for the other fields";
    Play("drag Produce/tile field:2\nwait 1\ndrag Produce/tile field:3\nwait 1");
    EXPECT_TRUE(FindWidget("LevelUp/take"));
}

TEST_F(GainsPlay, ANewLevelIsSeenByWhoeverIsBusyTappingOnTheMap) {
    Launch(3);
    for (int level = 4; level <= 8; ++level) {
        // MaxExp is asked anew in each round, as the level has changed since the last one.
        Play(Format("give experience {0}", PlayerExperience::MaxExp()));
        auto isCelebrated = [] { return GUIManager::IsWindowOpened<UILevelUpInterface>(); };
        // Beside the window, here and there.
        auto tap = [taps = 0]() mutable { Play(Format("tap 150 {0}\nwait 0.15", ++taps % 2 * 80 + 60)); };
        // The height alternates between 140 and 60, because ++taps % 2 gives 1 first and then 0.
        for (int tries = 0; tries < 50 && !isCelebrated(); ++tries) tap();
        // Taps in quick succession must not close the window; after a pause of half a second a
        // single one does.
        for (int more = 0; more < 3; ++more, tap()) EXPECT_TRUE(isCelebrated()) << level << " after " << more;
        RunFor(0.5);
        tap();
        EXPECT_FALSE(isCelebrated());
    }
}

TEST_F(GainsPlay, ANewLevelsRewardsAreTakenByWhoeverGoesOnTappingForThem) {
    Launch(3);
    Play(Format("give experience {0}", PlayerExperience::MaxExp()));
    ASSERT_TRUE(RunUntil([] { return FindWidget("LevelUp/take"); }));
    for (int taps = 0; taps < 5 && GUIManager::IsWindowOpened<UILevelUpInterface>(); ++taps) {
        // Tapped by position and not by name, as a finger would, with the centre read again for
        // each try.
        const Vector2 take = CenterOf("LevelUp/take");
        Play(Format("tap {0} {1}\nwait 0.2", take.x, take.y));
    }
    EXPECT_FALSE(GUIManager::IsWindowOpened<UILevelUpInterface>());
}

TEST_F(GainsPlay, EveryCloverIsShownNotJustTheFirst) {
    Launch(8);
    for (int found = 1; found <= 2; ++found) {
        PlayerItems::Current()->AddItem(ItemDatabase::Instance()["lucky_clover"]->id, 1, nullptr,
                                        ProcessMethod::NoCheck);
        RunFor(1);
        EXPECT_TRUE(FindWidget("ItemDrop/item")) << found;
        RunFor(6);
        EXPECT_FALSE(FindWidget("ItemDrop/item")) << found;
    }
}

}
