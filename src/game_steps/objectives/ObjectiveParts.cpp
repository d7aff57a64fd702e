/*
 * Stateless helpers for objectives, which test an entity's owner, choose text keys, tell where an
 * item comes from and scale item lists.
 */
#include "game_steps/objectives/ObjectiveParts.h"

#include "core/collections/ExList.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueue.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/ItemDescription.h"
#include "state/player/Player.h"

bool ObjectiveParts::IsLocal(const EntityBase& entity) { return Player::IsCurrent(entity.GetPlayer()); }

std::string ObjectiveParts::KeyFor(std::string_view key, std::string_view name) {
    // The key "collect" with the name "honey" tries "collect_honey", and falls back to plain
    // "collect" when the language lacks that.
    const std::string own = Format("{0}_{1}", key, name);
    return Language::Has(own) ? own : std::string(key);
}

std::string ObjectiveParts::HintOf(const ItemData* item) {
    if (!item) return {};
    // What is only found there isn't made there.
    const ComponentJobQueue& queues = ComponentJobQueue::Instance();
    const EntityData* producer = queues.GetProducer(item->id);
    if (producer && ExList::Contains(queues.GetProduced(producer->id), item))
        return Language::Get("made_by") + " " + ExLocalization::CapitalLocalize(producer->Name());
    // Without a producer that makes it, the item's own text, as under "honey_info", comes before
    // its general description.
    const std::string key = item->Name() + "_info";
    return Language::Has(key) ? Language::Get(key) : ExItemDescription::GetDecription(item).text;
}

ItemList ObjectiveParts::Scaled(const ItemList& perUnit, double size) {
    // Each stack is rounded by itself: 3 per unit at a size of 1.5 makes 4.5, so 5.
    return Item::Process(perUnit, [&](const Item& item) { item.SetCount(std::ceil(item.Count() * size)); });
}
