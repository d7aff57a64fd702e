/*
 * Passes the flag to the current player's storage with this tag, looked up at each call.
 */
#include "economy/boosters/BonusUnlimitedStorage.h"

#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"

FIELDS(BonusUnlimitedStorage, StorageTag)

void BonusUnlimitedStorage::SetUnlimited(bool value) const {
    PlayerItems::Current()->GetStorage(StorageTag).SetUnlimited(value);
}
