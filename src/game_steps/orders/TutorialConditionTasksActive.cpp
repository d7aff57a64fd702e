/*
 * Counts the matching open orders when the step begins and again on each update of the order book,
 * until the count satisfies the comparison.
 */
#include "game_steps/orders/TutorialConditionTasksActive.h"

#include "engine/object/Fields.h"
#include "quests/orders/Tasks.h"

FIELDS(TutorialConditionTasksActive, TaskID, checkType, value)
CONSTANTS(TutorialConditionTasksActive, Name)

void TutorialConditionTasksActive::Begin() {
    book = Tasks::Current();
    if (IsReached()) Complete();
    else if (book) Listen<&Self::Check>(book->OnUpdate);
}

void TutorialConditionTasksActive::Check() {
    if (IsReached()) Complete();
}

bool TutorialConditionTasksActive::IsReached() const {
    // Without a book at the start, the step neither completes nor listens.
    if (!book) return false;
    const auto count = std::ranges::count_if(
        book->ActiveQuests(), [&](const SharedOrder& order) { return !TaskID || TaskID->id == order->OwnerID; });
    // With the defaults, Equal and 0, this holds once no matching order is open.
    return Holds(count, checkType, value);
}
