#pragma once

#include "play/simulated/Customers.h"
#include "play/simulated/FarmWork.h"
#include "play/simulated/Outings.h"
#include "play/simulated/Spending.h"

// Plays the farm that is loaded, without fingers: through the game's own classes, where each thing he does takes the
// seconds that it would take by touch. He buys no gems, knows what his orders and quests ask for, and uses every
// feature as soon as he can pay for it.
class SimulatedPlayer {
public:
    // How he plays: so many seconds at a time, and then not for so long.
    struct Habit {
        double Session = 0, Pause = 0;  // without a session he plays on
    };
    explicit SimulatedPlayer(Habit habit) : habit(habit) {}

    // Until he has that level, or has found nothing to do for hours.
    void PlayTo(int level);
    // Likewise, until the condition holds.
    bool PlayUntil(const std::function<bool()>& condition);

    const Simulated::Diary& GetDiary() const { return diary; }

private:
    void PlayRound();

    Habit habit;
    double sessionBegan = 0;
    Simulated::Diary diary;
    Simulated::Needs needs;
    Simulated::FarmWork work{diary, needs};
    Simulated::Customers customers{diary, needs};
    Simulated::Outings outings{diary, needs};
    Simulated::Spending spending{diary, needs};
};
