#include "game_steps/orders/TutorialConditionTasksActive.h"

#include "engine/object/Fields.h"
#include "quests/orders/Tasks.h"

FIELDS(TutorialConditionTasksActive, TaskID, checkType, value)
CONSTANTS(TutorialConditionTasksActive, Name)

void TutorialConditionTasksActive::Begin() {
    book = Tasks::Current();
    if (Holds()) Complete();
    else if (book) Listen<&Self::Check>(book->OnUpdate);
}

void TutorialConditionTasksActive::Check() {
    if (Holds()) Complete();
}

bool TutorialConditionTasksActive::Holds() const {
    if (!book) return false;
    const auto count = std::ranges::count_if(
        book->ActiveQuests(), [&](const SharedOrder& order) { return !TaskID || TaskID->id == order->OwnerID; });
    switch (checkType) {
    case Kind::Less: return count < value;
    case Kind::More: return count > value;
    case Kind::Equal: return count == value;
    case Kind::LessEqual: return count <= value;
    case Kind::MoreEqual: return count >= value;
    }
    return false;
}
