/*
 * Keeps an entity's upgrade packs, sells them and saves which are taken. That state is read from
 * each upgrade's active flag, not stored here. The packs need their final number first, then
 * OnInit to give the upgrades their owner, and only then TakeUpgrade or Deserialize, since
 * Activate ignores an upgrade without an owner.
 */
#include "economy/upgrades/ComponentUpgradesData.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

FIELDS(ComponentUpgradesData, Upgrades)
FIELDS(ComponentUpgradesData::UpgradePack, Upgrade, Items)

using Result = ComponentUpgradesData::CanTakeUpgradeResult;

const ComponentUpgradesData::UpgradePack* ComponentUpgradesData::GetUpgrade(int index) const {
    return ExList::IsInRange(Upgrades, index) ? &Upgrades[size_t(index)] : nullptr;
}

UpgradeData* ComponentUpgradesData::UpgradeAt(int index) const {
    const UpgradePack* pack = GetUpgrade(index);
    return pack ? pack->Upgrade.Get() : nullptr;
}

bool ComponentUpgradesData::IsUpgradeTaken(int index) const { return UpgradeAt(index) && UpgradeAt(index)->IsActive(); }

int ComponentUpgradesData::NextUpgradeIndex() const {
    for (int index = 0; index < UpgradeCount(); ++index)
        if (!IsUpgradeTaken(index)) return index;
    return -1;
}

Result ComponentUpgradesData::CanTakeUpgrade(const UpgradePack* pack) const {
    if (!pack) return Result::Error;
    return PlayerItems::Current()->CanRemoveItems(pack->Items) ? Result::Success : Result::NeedItems;
}

Result ComponentUpgradesData::TakeUpgrade(const UpgradePack* pack, bool free) {
    // Before the price: NeedItems makes a window sell the player what he lacks.
    int index = ExList::IndexOf(Upgrades, [&](const UpgradePack& own) { return &own == pack; });
    // Packs are matched by address, so an equal copy of one ends here too.
    if (index < 0 || IsUpgradeTaken(index) || !Entity() || Entity()->IsDestroyed()) return Result::Error;
    if (!free && !PlayerItems::Current()->RemoveItems(pack->Items, Entity()->ViewGameObject()))
        return Result::NeedItems;
    if (pack->Upgrade) pack->Upgrade->Activate();
    // Comes last, so that subscribers find the upgrade already active.
    OnUpgradeRecieved(*this, index);
    return Result::Success;
}

Item ComponentUpgradesData::GetUpgradeHardPrice(int index) const {
    return GetUpgrade(index) ? Owner().GetBuyUpgradePrice(index) : Item();
}

// A negative count becomes 0 rather than a huge size_t. Of three authored packs a count of 1 keeps
// the first; missing ones are added empty. Resizing can move or destroy packs, so pointers from
// GetUpgrade must not be kept across it.
void ComponentUpgradesData::OnSettingsChanged() { Upgrades.resize(size_t(std::max(Settings().UpgradeCount, 0))); }

void ComponentUpgradesData::OnInit() {
    for (const UpgradePack& pack : Upgrades)
        if (pack.Upgrade) pack.Upgrade->Init(*Entity());
}

// Afterwards no pack counts as taken, so a Serialize that ran later would write only false.
void ComponentUpgradesData::OnDestroy() {
    for (const UpgradePack& pack : Upgrades)
        if (pack.Upgrade) pack.Upgrade->Deactivate();
}

// Flags are saved by position: with the second of three taken, "u" holds false, true, false. Packs
// that change places therefore swap their saved state.
JsonObject ComponentUpgradesData::Serialize() {
    JsonArray taken;
    for (int index = 0; index < UpgradeCount(); ++index) taken.Add(IsUpgradeTaken(index));
    return {{"u", taken}};
}

void ComponentUpgradesData::Deserialize(const JsonObject& json) {
    // The index moves on for skipped entries too, which keeps later flags with their packs.
    // Entries beyond the last pack find no upgrade and are ignored.
    for (int index = 0; const JsonValue& taken : json.GetArray("u"))
        if (UpgradeData* upgrade = UpgradeAt(index++); upgrade && taken.IsBool() && *taken.As<bool>())
            upgrade->Activate();
}
