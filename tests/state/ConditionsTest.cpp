/*
 * Checks that queued actions wait for the conditions their flags name, and that an unlock
 * condition follows the player it is initialised with.
 */
#include "state/conditions/ExQueueConditions.h"
#include "state/conditions/UnlockConditionPlayer.h"
#include "support/PlayerTest.h"

namespace {

struct Gate : Delay::Condition {
    bool IsValid() const override { return open; }
    bool open = false;
};

struct LevelLock : UnlockConditionPlayer {
    void Init() override {}
    bool CheckUnlocked(bool) override { return Owner()->Level() >= 5; }
};

using Conditions = PlayerTest;

}

TEST_F(Conditions, QueuedActionsWaitForWhatTheirFlagsName) {
    using enum QueueConditions;
    StartEngine();
    auto windows = std::make_shared<Gate>();
    ExQueueConditions::Register(Windows, windows);
    int patient = 0, hasty = 0;
    Delay::CallInQueue(Callback<>([&] { ++patient; }));
    ExQueueConditions::CallInQueue(Callback<>([&] { ++patient; }), All);
    // This one names a flag other than Windows, so the closed gate does not hold it back.
    ExQueueConditions::CallInQueue(Callback<>([&] { ++hasty; }), DelayCondition);
    RunFor(1);
    EXPECT_EQ(std::pair(patient, hasty), std::pair(0, 1));
    EXPECT_TRUE(ExQueueConditions::CheckQueueValid(Default & ~Windows));

    windows->open = true;
    // The flag is a plain field that tells nobody of its change, so the call must follow it.
    windows->CallConditionModified();
    RunFor(1);
    EXPECT_EQ(patient, 2);
}

TEST_F(Conditions, ALockThatAFriendHasOpenedIsShutAgainAtHome) {
    StartPlayer();
    LevelLock lock;
    EXPECT_TRUE(UnlockConditionPlayer::Init(&lock, &VisitFriend({{"lvl", "5"}})));
    // Without a player given, the lock goes back to the own one, who is below level 5.
    EXPECT_FALSE(UnlockConditionPlayer::Init(&lock, nullptr));
    EXPECT_EQ(lock.Owner(), &Me());
}
