/*
 * Plays rounds until a condition holds, and gives up with false once the diary has him idle for
 * more than three hours. A round that adds no deed is followed by a rest.
 */
#include "play/simulated/SimulatedPlayer.h"

#include "play/simulated/Knowledge.h"

void SimulatedPlayer::PlayTo(int level) {
    PlayUntil([level] { return Simulated::Level() >= level; });
}

bool SimulatedPlayer::PlayUntil(const std::function<bool()>& condition) {
    constexpr double stuck = 3 * Simulated::Hour;
    while (!condition()) {
        const int before = diary.DeedsDone();
        PlayRound();
        if (diary.DeedsDone() == before) diary.Rest();
        if (diary.IdleFor() > stuck) return false;
        if (habit.Session > 0 && diary.Played() - sessionBegan >= habit.Session) {
            sessionBegan = diary.Played();
            diary.Leave(habit.Pause);
        }
    }
    return true;
}

// The pace that the tests measure hangs on this order.
void SimulatedPlayer::PlayRound() {
    work.Collect();
    outings.TakeRewards();
    customers.FillOrders();
    customers.FeedCreature();
    customers.SendTourists();
    // Spend sets the savings only later in the round, so the plan works with those of the round
    // before.
    needs.Plan(spending.SavingFor());
    work.Sow();
    work.FeedAnimals();
    work.StartJobs();
    work.Hurry();
    outings.UseServices();
    outings.Dig();
    outings.Clear();
    spending.Spend();
    spending.MakeRoom();
}
