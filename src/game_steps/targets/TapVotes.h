#pragma once

#include "quests/steps/PerRun.h"

class ComponentMapObjectData;

// A script's votes on whether entities can be tapped: one for each entity, the last that a step has cast. They hold
// until the run ends.
class TapVotes {
public:
    // On the step's entity targets; without an answer it withdraws the vote.
    static void Cast(TutorialStage& step, std::optional<bool> clickable, uint8_t priority);

private:
    using Maps = std::vector<Ref<ComponentMapObjectData>>;
    static void Withdraw(TutorialBase& root, Maps& maps);

    static inline PerRun<Maps> votes{&Withdraw};
};
