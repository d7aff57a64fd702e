/*
 * Plays one plot's life in a level 5 town: a confirmed tap on a mower starts area 9's timer and
 * brings a worker, and a tap after the timer opens the area.
 */
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "world/areas/AreaManager.h"

namespace {

class LandLifePlay : public PlayTest {
protected:
    static int CountOf(std::string_view kind) { return PlayerEntities::Current()->CountOf(&Kind(kind)); }
};

}

TEST_F(LandLifePlay, AMowerOffersItsPlotWhichIsClearedAndOpened) {
    Launch(5);
    EXPECT_EQ(CountOf("deer"), 3);
    EXPECT_EQ(CountOf("mower"), 2);
    Play("look mower\nwait 1\ntap mower\nwait 1\ntap Dialog/ConfirmButton\nwait 1");
    EXPECT_TRUE(AreaManager::GetArea(9)->IsTimerRunning());
    EXPECT_EQ(CountOf("land_worker"), 1);
    Play("skip 120\nwait 2");
    EXPECT_EQ(CountOf("land_worker"), 0);
    EXPECT_EQ(CountOf("mower"), 2);
    Play("tap mower\nwait 2");
    EXPECT_TRUE(AreaManager::GetArea(9)->Unlocked());
    EXPECT_EQ(CountOf("mower"), 1);
    // The count has to outlast LeaveFor, so the mower used up by the plot stays gone.
    LeaveFor(5);
    EXPECT_EQ(CountOf("mower"), 1);
}
