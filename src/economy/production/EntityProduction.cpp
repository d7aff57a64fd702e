/*
 * Links a count of items to the item table by id, and saves the pair in short form.
 */
#include "economy/production/EntityProduction.h"

#include "engine/system/Math.h"
#include "state/items/ItemDatabase.h"

ItemData* EntityProduction::AsItem() const { return ItemDatabase::Instance()[id]; }
void EntityProduction::SetAsItem(const ItemData* kind) { id = kind ? kind->id : Item::NoKind; }

JsonObject EntityProduction::Serialize() const {
    JsonObject json{{"i", id}};
    if (Count > 0) json.Set("c", Count);
    return json;
}

void EntityProduction::Deserialize(const JsonObject& json) {
    id = json.Get("i", Item::NoKind);
    // Saved counts come back as whole pieces, so 2.6 is read as 3. A missing count is read as 1,
    // and one that rounds below 0 becomes 1 too.
    int64_t saved = RoundTo<int64_t>(json.Get("c", 1.0));
    Count = saved < 0 ? 1 : double(saved);
}
