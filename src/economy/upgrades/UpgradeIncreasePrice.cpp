/*
 * Names the price multiplier and the item ids that the upgrade applies to, and describes the gain.
 * The multiplier belongs to GamePricing, not to the upgrade's owner.
 */
#include "economy/upgrades/UpgradeIncreasePrice.h"

#include "core/language/Language.h"
#include "economy/pricing/GamePricing.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(UpgradeIncreasePrice, Items, Add)

Recalculator<double>& UpgradeIncreasePrice::Values() const { return GamePricing::PriceMultiplier; }

std::vector<int> UpgradeIncreasePrice::ItemIds() const {
    std::vector<int> ids;
    for (const ItemData* kind : Items)
        if (kind) ids.push_back(kind->id);
    return ids;
}

UpgradeData::Description UpgradeIncreasePrice::GetDescription() const {
    // A part that changes nothing is left out; a multiplier of 1.25 with 3 added reads "+25%+3".
    std::string gain = (Multiplier != 1 ? MultiplierToText(Multiplier) : "") + (Add != 0 ? AddToText(Add) : "");
    Description description;
    description.Help = Language::Get("UpgradeRecipeIncome");
    // A single item is the main icon, with the gain beside a coin. Otherwise the coin carries the
    // gain and the items follow; the flag then makes a hint show the first item, or the coin if
    // there are none.
    if (Items.size() == 1) {
        description.Icon = IconOf(Items.front());
        description.Subicons = {{IconOf(Item::Coin()), gain}};
    } else {
        description.Icon = IconOf(Item::Coin());
        description.Text = gain;
        for (const ItemData* kind : Items) description.Subicons.push_back({IconOf(kind), ""});
        description.hintSubIcon = true;
    }
    return description;
}
