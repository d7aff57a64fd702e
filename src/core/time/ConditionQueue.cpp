/*
 * Holds actions until their conditions are met. Add sorts an element in and subscribes to its
 * conditions; CallReady takes out those that are ready, hands their actions over and then ends the
 * subscriptions that no element needs. Remove leaves subscriptions alone until the next CallReady
 * or Clear.
 */
#include "core/time/ConditionQueue.h"

#include "core/collections/ExList.h"

bool ConditionQueue::AllHold(const Delay::Conditions& conditions) {
    return std::all_of(conditions.rbegin(), conditions.rend(), [](const auto& condition) {
        bool holds = false;
        return Guarded(condition.get(), [&] { holds = condition->IsValid(); }) && holds;
    });
}

void ConditionQueue::Add(Element element) {
    // Keeps one element for each owner. Those with a default owner are never found here, so they
    // can pile up.
    Remove(element.owner);
    auto added = std::make_shared<const Element>(std::move(element));
    // Goes before the first lower priority, and so behind its equals: a 3 added to 5, 3, 1 becomes
    // the third.
    elements.insert(std::ranges::find_if(elements, [&](auto& other) { return other->priority < added->priority; }),
                    added);
    for (const auto& condition : added->conditions)
        if (ExList::AddOnce(subscribed, condition)) condition->Subscribe();
}

bool ConditionQueue::Remove(const Delay::Owner& owner) {
    return Has(owner) && std::erase_if(elements, [&](auto& element) { return element->owner == owner; });
}

bool ConditionQueue::Has(const Delay::Owner& owner) const {
    return owner != Delay::Owner() &&
           ExList::Contains(elements, [&](auto& element) { return element->owner == owner; });
}

void ConditionQueue::Clear() {
    elements.clear();
    UnsubscribeUnused();
}

void ConditionQueue::CallReady() {
    // Over a copy: a condition that is asked may queue or remove.
    auto walked = std::move(asked);
    walked = elements;
    // The erase comes last and must succeed: if a condition removed the element while being asked,
    // its action isn't called.
    for (const auto& element : walked)
        if ((!element->action || AllHold(element->conditions)) && std::erase(elements, element))
            Delay::Call(element->action);
    // Emptied before it is put back, or the buffer would keep finished elements alive.
    walked.clear();
    asked = std::move(walked);
    UnsubscribeUnused();
}

void ConditionQueue::UnsubscribeUnused() {
    auto walked = std::move(reviewed);
    walked = subscribed;
    for (const auto& condition : walked) {
        if (ExList::Contains(elements, [&](auto& element) { return ExList::Contains(element->conditions, condition); }))
            continue;
        std::erase(subscribed, condition);
        condition->Unsubscribe();
    }
    walked.clear();
    reviewed = std::move(walked);
}
