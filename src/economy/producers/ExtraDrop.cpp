/*
 * Decides by chance whether a source entity yields something extra, either one item or the
 * contents of a requested order, and adds it to the storages of that entity's player.
 */
#include "economy/producers/ExtraDrop.h"

#include "engine/object/Codec.h"
#include "engine/system/Random.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

void ExtraDrop::EntryID::ReadData(const JsonValue& json, DataReader& reader) {
    if (!json.IsText()) return Codec<int>::Read(id, json, reader);
    // Text is looked up as an item; one that isn't found becomes -1, for which DrawExtraDrop gives
    // nothing.
    Ref<ItemData> item;
    Codec<Ref<ItemData>>::Read(item, json, reader);
    id = item ? item->id : -1;
}

void ExtraDrop::DrawExtraDrop(const EntityBase& source) const {
    // With a chance of 0.2, a draw of 0.35 gives nothing.
    if (ExtraDropData.id < 0 || Random::Value() > ExtraDropChance) return;
    auto add = [&](const ItemList& items) {
        PlayerItems::Get(source.GetPlayer())
            ->AddItems(items, source.ViewGameObject(), ProcessMethod::NoCheck, DisplayType::Drop);
    };

    if (Mode == ExtraDropMode::Item) {
        if (Item item(ExtraDropData.id, 1); item.Data()) add({item});
    } else if (Mode == ExtraDropMode::Task) {
        Order order;
        OnOrderRequested(*source.GetPlayer(), ExtraDropData.id, order);
        add(order.Tasks);
        add(order.Rewards);
    }
}
