/*
 * Hands the tagged storage this bonus's size definition, or null when the bonus ends, unless the
 * storage is unlimited.
 */
#include "economy/boosters/BonusStorage.h"

#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"

FIELDS(BonusStorage, StorageTag, Size)

void BonusStorage::Resize(const UpgradeableValue* definition) const {
    ItemStorage& storage = PlayerItems::Current()->GetStorage(StorageTag);
    if (!storage.Unlimited()) storage.SetSize(definition);
}
