/*
 * A click on the Button of the same object looks up the current player's storage by the field's
 * value and opens UIStorage at it.
 */
#include "windows/storage/StorageButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "state/items/PlayerItems.h"
#include "windows/storage/UIStorage.h"

FIELDS(StorageButton, storage)

void StorageButton::OnWake() { GetComponent<Button>()->OnClick.Add<&StorageButton::ShowStorage>(this); }

void StorageButton::ShowStorage() { UIStorage::Show(&PlayerItems::Current()->GetStorage(storage)); }
