/*
 * Offers the simulated player's errands as four public steps, which PlayRound calls in its own
 * order, with private helpers behind UseServices.
 */
#pragma once

#include "play/simulated/Occupation.h"

class EntityTamagochi;
class EntityTrader;

namespace Simulated {

// What the town gives him beside his work.
class Outings : Occupation {
public:
    using Occupation::Occupation;

    void TakeRewards();
    void UseServices();
    void Dig();
    void Clear();

private:
    void TurnWheel();
    void CareFor(EntityTamagochi& pet);
    void DecorateTree();
    void Trade(EntityTrader& market);
};

}
