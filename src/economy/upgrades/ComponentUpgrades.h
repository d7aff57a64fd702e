#pragma once

#include "core/formulas/Expression.h"
#include "state/entities/ComponentController.h"
#include "state/entities/ComponentSettings.h"
#include "state/items/Item.h"

class ComponentUpgrades : public ComponentController {
    OBJECT(ComponentUpgrades, ComponentController)
public:
    ComponentUpgrades() : ComponentController("UPG", "Upgrades") {}

    // For buying the upgrade of that index outright, in place of its items.
    Item GetBuyUpgradePrice(int upgradeLevel) const;

private:
    Expression buyUpgradePrice = "(l+2)*(l+1)";  // of that index, and of L, the player's level
    Ref<ItemData> buyUpgradeCurrency;
};

class ComponentUpgradesSettings : public ComponentSettings {
    OBJECT(ComponentUpgradesSettings, ComponentSettings)
public:
    // An entity has exactly so many packs, however many are authored.
    int UpgradeCount = 0;
};
