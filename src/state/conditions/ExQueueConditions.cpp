/*
 * Turns sets of flags into the condition objects that Delay waits for, by way of one map that
 * Register fills.
 */
#include "state/conditions/ExQueueConditions.h"

#include "engine/system/Input.h"

static std::map<QueueConditions, std::shared_ptr<Delay::Condition>> registered;

void ExQueueConditions::Register(QueueConditions flag, std::shared_ptr<Delay::Condition> condition) {
    // Registering a flag again replaces its condition and takes the former one out of the
    // defaults; the first time, the exchange yields null.
    std::erase(Delay::Condition::Defaults, std::exchange(registered[flag], condition));
    if (HasAny(flag, QueueConditions::Default)) Delay::Condition::Defaults.push_back(std::move(condition));
}

Delay::Conditions ExQueueConditions::GetElements(QueueConditions flags) {
    Delay::Conditions chosen;
    // Default is 1 + 4 + 8 = 13, which picks the conditions of those three flags but not that of
    // DelayCondition, 2.
    for (const auto& [flag, condition] : registered)
        if (HasAny(flags, flag)) chosen.push_back(condition);
    return chosen;
}

void ExQueueConditions::CallInQueue(Callback<> action, QueueConditions flags, Delay::Priority priority) {
    Delay::CallInQueue(std::move(action), GetElements(flags), priority);
}

bool ExQueueConditions::CheckQueueValid(QueueConditions flags) { return Delay::CheckQueueValid(GetElements(flags)); }

void ExQueueConditions::CallInTurn(Delay::Owner owner, Callback<> action, QueueConditions flags) {
    // Captures by value, since it runs after this call has returned. It queues itself again only
    // while nothing else is queued for the owner.
    auto takeTurn = [=] {
        if (CheckQueueValid(flags) && Input::Touches().empty()) action();
        else if (action && !Delay::IsQueued(owner)) CallInTurn(owner, action, flags);
    };
    Delay::CallInQueue(owner, Callback<>(takeTurn), GetElements(flags));
}
