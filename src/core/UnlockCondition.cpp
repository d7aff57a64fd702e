/*
 * Remembers a successful check, so CheckUnlocked is asked only until it first says yes.
 */
#include "core/UnlockCondition.h"

#include "engine/object/Fields.h"

FIELDS(UnlockCondition)

bool UnlockCondition::IsUnlocked(bool showMessage) {
    if (!isUnlocked) isUnlocked = CheckUnlocked(showMessage);
    return isUnlocked;
}

void UnlockCondition::TryUnlock() {
    if (IsUnlocked()) OnUnlocked();
}
