#pragma once

#include "core/time/Delay.h"

// Delay's actions that wait for conditions, by priority and then in the order in which they came.
class ConditionQueue {
public:
    struct Element {
        Delay::Owner owner;
        Callback<> action;
        Delay::Conditions conditions;
        Delay::Priority priority;
    };

    // Asked from the last to the first; one that throws does not hold.
    static bool AllHold(const Delay::Conditions& conditions);

    // It takes the place of its owner's.
    void Add(Element element);
    bool Remove(const Delay::Owner& owner);
    bool Has(const Delay::Owner& owner) const;
    void Clear();
    // Hands the actions whose conditions hold to Delay::Call, and drops those that have fallen silent.
    void CallReady();

private:
    void UnsubscribeUnused();

    std::vector<std::shared_ptr<const Element>> elements;
    Delay::Conditions subscribed;
    // Copies to walk over, which keep their memory: the queue is asked several times a second.
    std::vector<std::shared_ptr<const Element>> asked;
    Delay::Conditions reviewed;
};
