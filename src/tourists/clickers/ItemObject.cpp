#include "tourists/clickers/ItemObject.h"

#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"

FIELDS(ItemObject)

ItemObject* ItemObject::Create(const Item& item, Vector3) {
    if (PlayerItems* items = PlayerItems::Current()) items->AddItem(item, nullptr, ProcessMethod::NoCheck);
    return nullptr;
}
