#pragma once

#include "quests/steps/TutorialStage.h"

class EntityNPC;

// The base of the conditions that wait for one of the characters among the targets. Without any it is an error, and
// the script goes on.
class TutorialConditionNPC : public TutorialCondition {
    OBJECT(TutorialConditionNPC, TutorialCondition)
protected:
    // False when there are none, and the step is complete.
    bool FindCustomers();

    std::vector<Ref<EntityNPC>> customers;
};
