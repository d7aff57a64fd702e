/*
 * Keeps one put-back action per key, and runs them from a list already emptied, so an action may
 * add to a fresh one.
 */
#include "quests/steps/UndoList.h"

#include "engine/object/Failure.h"

void UndoList::Add(Key key, std::function<void()> action) {
    Remove(key);
    actions.emplace_back(key, std::move(action));
}

void UndoList::Remove(Key key) {
    std::erase_if(actions, [&](const auto& entry) { return entry.first == key; });
}

void UndoList::Run() {
    auto due = std::exchange(actions, {});
    for (auto entry = due.rbegin(); entry != due.rend(); ++entry) Guarded(nullptr, entry->second);
}
