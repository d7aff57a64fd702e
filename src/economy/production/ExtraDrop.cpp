/*
 * Reads which extra a producer may give, and draws it by chance when asked. ReadData keeps an item
 * id and a generator id side by side, and DrawExtraDrop uses the one that Mode selects. Items go
 * straight to the source's player, while an order is first filled in by the subscribers of
 * OnOrderRequested.
 */
#include "economy/production/ExtraDrop.h"

#include "engine/object/Codec.h"
#include "engine/system/Random.h"
#include "quests/orders/TaskData.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

void ExtraDrop::EntryID::ReadData(const JsonValue& json, DataReader& reader) {
    if (!json.IsText()) {
        ReadInto(item, json, reader);
        // A number can't tell which table it belongs to, so it is kept for both modes.
        generator = item;
        return;
    }
    // The mode may be read later, and both tables may have the name.
    auto idOf = [](const DatabaseEntry* entry) { return entry ? entry->id : -1; };
    item = idOf(ItemData::FindAsset(json.AsText()));
    generator = idOf(TaskData::FindAsset(json.AsText()));
    reader.Expect(item >= 0 || generator >= 0, json, "the name of an item kind or an order kind");
}

void ExtraDrop::DrawExtraDrop(const EntityBase& source) const {
    const int id = Mode == ExtraDropMode::Item ? ExtraDropData.item : ExtraDropData.generator;
    // The id is tested first, so nothing is rolled without an entry. With a chance of 0.04, a roll
    // of 0.03 gives the extra and 0.5 doesn't.
    if (id < 0 || Random::Value() > ExtraDropChance) return;
    auto add = [&](const ItemList& items) {
        PlayerItems::Get(source.GetPlayer())
            ->AddItems(items, source.ViewGameObject(), ProcessMethod::NoCheck, DisplayType::Drop);
    };

    if (Mode == ExtraDropMode::Item) {
        if (Item item(id, 1); item.Data()) add({item});
    } else if (Mode == ExtraDropMode::Task) {
        // Subscribers fill it by reference; if none does, both lists stay empty and nothing is
        // added.
        Order order;
        OnOrderRequested(*source.GetPlayer(), id, order);
        add(order.Tasks);
        add(order.Rewards);
    }
}
