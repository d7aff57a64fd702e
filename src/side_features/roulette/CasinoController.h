#pragma once

#include "engine/object/Event.h"

class EntityCasino;

// Draws a wheel's prizes, and pays the one that was won. The chip is paid along with it, not at the spin.
class CasinoController {
public:
    static inline Event<EntityCasino&> OnGenerateRewards;
    static inline Event<EntityCasino&, int /*multiplier*/> OnTakeReward;
    static inline Event<EntityCasino&, int> OnSetReward;

    static void GenerateRewards(EntityCasino& ent, int count);
    // The prize at that place, or at the nearest end.
    static void SetReward(EntityCasino& ent, int number);
    // False when none waits, or it can't be added; then it waits on.
    static bool TakeReward(EntityCasino& ent, int multiplier);
};
