/*
 * Follows looks that depend on the player's progress: an object that shows from a certain level
 * on, and a tween that pulses while an item is owned. ShownFrom and StartPulsing write the JSON
 * for the two, and the tests then change levels, profiles and items. Effect looks for a particle
 * system in its pool, and PulsesIn steps the clock and notes when the lock starts to grow.
 */
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"

using testing::DoubleNear;
using testing::Pointwise;

namespace {

class ProgressLooksTest : public PlayerTest {
protected:
    static std::string ShownFrom(int level, std::string_view frame = "") {
        // The `frame` text stands before another member, so it must be empty or end with a comma.
        return Format(R"({ "name": "door", {0} "conditionVisible": { "EffectOnEnable": "Reveal",
            "Conditions": { "is": "UnlockConditionQuests", "RequiredLevel": {1} } } })",
                      frame, level);
    }
    static ParticleSystem* Effect() { return Pool::Get("particles").GetObject().GetComponentBelow<ParticleSystem>(); }

    SceneObject& StartPulsing(std::string_view members = "") {
        ItemKind("key");
        StartPlayer(Format(R"({ "name": "lock", "tweenScale": { "enabled": false, "from": 1, "to": 2 },
            "itemTweenerController": { "itemID": "key", "_tweeners": ["#."], {0} } })",
                           members));
        return Lock();
    }
    // It is looked up anew each time, because a restart builds the scene again and would leave a
    // kept reference dangling.
    static SceneObject& Lock() { return *Scenes::FindInAnyScene("lock"); }
    // The seconds from now at which it begins to grow.
    static std::vector<double> PulsesIn(double seconds) {
        std::vector<double> times;
        for (double begin = Clock::Now(); Clock::Now() - begin < seconds;) {
            // Only the step from exactly 1 to more counts, so a pulse that lasts many frames is
            // noted once, at its beginning.
            const bool rested = Lock().LocalScale().x == 1;
            Frames();
            if (rested && Lock().LocalScale().x > 1) times.push_back(Clock::Now() - begin);
        }
        return times;
    }
    static auto About(std::vector<double> times) { return Pointwise(DoubleNear(0.1), times); }
};

TEST_F(ProgressLooksTest, AButtonComesWithTheLocalPlayersLevelAndEachLoadDecidesAnew) {
    StartPlayer(TestInterface::With("", Format(R"({ "name": "row", "frame": { "size": [900, 100] }, "row": {},
        "children": [{ "frame": { "size": 300 } }, {0}] })",
                                               ShownFrom(3, R"("frame": { "size": 100 },)"))));
    SceneObject& door = *Scenes::FindInAnyScene("Interface/hud/row/door");
    EXPECT_FALSE(door.IsActive());
    // The friend's level of 30 is not the local player's, so the door stays hidden.
    VisitFriend({{"lvl", "30"}});
    EXPECT_FALSE(door.IsActive() || Effect());
    ReturnHome();

    Me().SetLevel(3);
    RunFor(1.9);
    ASSERT_TRUE(door.IsActive() && Effect());
    EXPECT_LT(glm::distance(Effect()->GetObject().Position(), door.Position()), 0.01) << "where its row puts it";
    RunFor(0.2);
    // By now 2.1 s have passed and the effect is over. A further level keeps the door shown
    // without playing it again.
    Me().SetLevel(4);
    EXPECT_FALSE(Effect());

    VisitFriend({{"lvl", "1"}});
    // The local level is 4, so the door stays, but the new load decides again and plays the effect
    // once more.
    EXPECT_TRUE(door.IsActive() && Effect());
    ReturnHome();
    LoadWith({{"lvl", "2"}});
    EXPECT_FALSE(door.IsActive());
}

TEST_F(ProgressLooksTest, WhatComesAfterTheLoadDecidesAtOnceAndTheMapHasNoEffect) {
    EXPECT_TRUE(Build(ShownFrom(3)).IsActive()) << "no load has begun";
    StartPlayer();
    EXPECT_TRUE(Build(ShownFrom(1)).IsActive());
    SceneObject& later = Build(ShownFrom(2));
    EXPECT_FALSE(later.IsActive());
    // Once the load is over, a change of level is followed at once, without a frame in between.
    Me().SetLevel(2);
    EXPECT_TRUE(later.IsActive());
    EXPECT_FALSE(Effect());
}

TEST_F(ProgressLooksTest, PulsesKeepToTheirGridWhileTheItemIsOwned) {
    SceneObject& lock = StartPulsing(R"("timeOffset": 1)");
    EXPECT_THAT(PulsesIn(3), About({}));
    lock.SetActive(false);
    Give("key", 1);
    lock.SetActive(true);
    // The grid starts when the object is shown: offset 1, then every 6 s. This window ends at 10,
    // so the pulse at 13 comes 3 s into the next one; more keys or other items don't shift it.
    EXPECT_THAT(PulsesIn(10), About({1, 7}));
    Give("key", 1);
    Give("coins", 1);
    EXPECT_THAT(PulsesIn(8), About({3}));

    // Losing the last key stops the pulses, and getting one again starts a new grid. After three
    // rounds there must still be one series, not three on top of each other.
    for (int i = 0; i < 3; ++i) {
        Items().RemoveItem(Stack("key", Count("key")));
        EXPECT_THAT(PulsesIn(8), About({}));
        Give("key", 1);
    }
    EXPECT_THAT(PulsesIn(14), About({1, 7, 13}));

    lock.SetActive(false);
    // The last window ended 1 s after the pulse at 13 began, and hiding must put the scale back.
    EXPECT_EQ(lock.LocalScale().x, 1) << "hidden in the middle of a pulse";
}

TEST_F(ProgressLooksTest, AnItemThatComesWithTheProfilePulsesToo) {
    StartPulsing(R"("loop": false)");
    Give("key", 1);
    Restart();
    EXPECT_THAT(PulsesIn(20), About({0}));
}

}
