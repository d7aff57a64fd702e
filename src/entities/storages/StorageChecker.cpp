/*
 * Goes through the current player's storages after a load and raises the overfull ones level by
 * level.
 */
#include "entities/storages/StorageChecker.h"

#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"

FIELDS(StorageChecker)

static constexpr double ToleratedExcess = 19;

void StorageChecker::OnWake() { Player::OnAfterLoaded.Add<&StorageChecker::Check>(this); }

void StorageChecker::Check(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    for (ItemStorage* storage : PlayerItems::Get(&player)->Storages()) {
        // The tolerance only decides whether to begin: at size 50, an amount of 69 is left alone,
        // while 70 raises the size until it exceeds 70.
        if (storage->Unlimited() || storage->CurrentAmount() <= storage->Size() + ToleratedExcess) continue;
        // Also stops where the next level brings no more room.
        while (storage->CurrentAmount() >= storage->Size() && storage->Size().CanUpgrade() &&
               storage->NextSize() > storage->Size())
            storage->SetStorageLevel(storage->StorageLevel() + 1);
    }
}
