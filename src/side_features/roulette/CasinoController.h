#pragma once

#include "engine/object/Event.h"

namespace Engine {
class SceneObject;
}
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
    // False when none waits, or it can't be added; then it waits on. From a widget it flies to its counter. Without one
    // a card tells of it, which waits until no window is open.
    static bool TakeReward(EntityCasino& ent, int multiplier, SceneObject* widget = nullptr);
};
