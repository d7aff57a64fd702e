#pragma once

#include "core/time/Delay.h"

// What a queued action waits for, by name.
enum class QueueConditions : int32_t {
    NoDragging = 1,      // nothing is being moved on the map
    DelayCondition = 2,  // nothing but the queue's next check
    UIClickable = 4,
    Windows = 8,  // none is open
    Default = NoDragging | UIClickable | Windows,
    All = Default | DelayCondition
};
ENUM(QueueConditions, NoDragging, DelayCondition, UIClickable, Windows, Default, All)
FLAGS(QueueConditions)

namespace ExQueueConditions {

// At start-up, by the subsystem that can answer it; a flag without a condition always holds. Those of Default become
// Delay's default conditions.
void Register(QueueConditions flag, std::shared_ptr<Delay::Condition> condition);

Delay::Conditions GetElements(QueueConditions flags);
void CallInQueue(Callback<> action, QueueConditions flags, Delay::Priority priority = Delay::Priority::Normal);
bool CheckQueueValid(QueueConditions flags);

// For what opens a window. One check of the queue lets go of all that wait, and whoever ran before may have opened
// another window: then this waits again, as it does for a finger that is down or has just lifted: that may open one.
void CallInTurn(Delay::Owner owner, Callback<> action, QueueConditions flags = QueueConditions::Default);

}
