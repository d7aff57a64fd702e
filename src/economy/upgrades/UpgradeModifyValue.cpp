/*
 * Hooks Modify into the recalculator that a subclass picks through Values(), once for each id from
 * ItemIds(). The value itself isn't stored here: the recalculator calls back with it. Activation
 * remembers the ids it registered, and deactivation withdraws those.
 */
#include "economy/upgrades/UpgradeModifyValue.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemDatabase.h"

FIELDS(UpgradeModifyValue, Multiplier)

std::vector<int> UpgradeModifyValue::ItemIds() const {
    std::vector<int> ids;
    if (const ComponentJobQueueData* jobs = Jobs())
        for (const ItemCraftData* recipe : jobs->RecipeList) ids.push_back(recipe->Item.Id());
    else Log::Error(Format("{0} require JobQueue component", DynamicType().name), this);
    return ids;
}

void UpgradeModifyValue::OnActivated() {
    // The ids are kept because the owner's recipes may differ by the time of deactivation. The
    // callback holds a bare `this`, so it must be unregistered before the upgrade goes.
    registeredIds = ItemIds();
    for (int id : registeredIds) Values().Register(id, this, [this](double& value) { Modify(value); });
}

void UpgradeModifyValue::OnDeactivated() {
    // The exchange empties the list, so a second deactivation withdraws nothing.
    for (int id : std::exchange(registeredIds, {})) Values().Unregister(id, this);
}

UpgradeData::Description UpgradeModifyValue::DescribeGainIn(int currencyId) const {
    Description description = UpgradeData::GetDescription();
    description.Subicons = {{IconOf(ItemDatabase::Instance()[currencyId]), MultiplierToText(Multiplier)}};
    return description;
}
