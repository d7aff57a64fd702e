/*
 * Turns the price formula and its currency into the price of buying an upgrade outright.
 */
#include "economy/upgrades/ComponentUpgrades.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"
#include "state/player/Player.h"

FIELDS(ComponentUpgrades, buyUpgradePrice, buyUpgradeCurrency)
FIELDS(ComponentUpgradesSettings, UpgradeCount)

Item ComponentUpgrades::GetBuyUpgradePrice(int upgradeLevel) const {
    // The default formula doesn't use L: index 0 costs 2, index 1 costs 6.
    double price = buyUpgradePrice.Evaluate({{"L", Player::Current()->Level()}, {"l", upgradeLevel}});
    return Item(buyUpgradeCurrency.Get(), price);
}
