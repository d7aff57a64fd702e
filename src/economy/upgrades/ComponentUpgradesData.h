#pragma once

#include "economy/upgrades/ComponentUpgrades.h"
#include "economy/upgrades/UpgradeData.h"
#include "state/entities/ComponentData.h"

// The upgrades of one entity. They may be taken in any order, and stay for good.
//
//     "UPG": { "UpgradeCount": 1, "Upgrades": [
//         { "Items": { "coins": 500 }, "Upgrade": { "is": "UpgradeMultiplyRecipeTime", "TimeMultiplier": 0.8 } } ] }
class ComponentUpgradesData : public ComponentData<ComponentUpgrades, ComponentUpgradesSettings> {
    OBJECT(ComponentUpgradesData, ComponentData)
public:
    struct UpgradePack {
        RECORD(UpgradePack)
        Owned<UpgradeData> Upgrade;  // without one the pack never counts as taken
        ItemList Items;              // its price
    };

    enum class CanTakeUpgradeResult { Error = -1, Success = 0, NeedItems = 2 };

    // With the pack's index. A load doesn't raise it.
    static inline Event<ComponentUpgradesData&, int> OnUpgradeRecieved;

    std::vector<UpgradePack> Upgrades;

    int UpgradeCount() const { return int(Upgrades.size()); }
    // None out of range.
    const UpgradePack* GetUpgrade(int index) const;
    bool IsUpgradeTaken(int index) const;
    // The first that isn't taken; -1 and none when all are.
    int NextUpgradeIndex() const;
    const UpgradePack* NextUpgrade() const { return GetUpgrade(NextUpgradeIndex()); }

    // Only the price is looked at.
    CanTakeUpgradeResult CanTakeUpgrade(const UpgradePack* pack) const;
    // Error for a pack that is taken, or not this entity's. Nothing is paid unless it succeeds.
    CanTakeUpgradeResult TakeUpgrade(const UpgradePack* pack, bool free);
    // None without such a pack.
    Item GetUpgradeHardPrice(int index) const;

    void OnCreate() override { OnSettingsChanged(); }
    void OnSettingsChanged() override;
    void OnInit() override;
    void OnDestroy() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

private:
    UpgradeData* UpgradeAt(int index) const;
};
ENUM(ComponentUpgradesData::CanTakeUpgradeResult, Error, Success, NeedItems)
