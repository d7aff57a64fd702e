/*
 * Switches an upgrade's effect on and off and supplies the icons and texts that describe it. Init
 * has to set the owner first. From then on the active flag makes OnActivated and OnDeactivated
 * alternate, however often Activate and Deactivate are called, so a subclass can add in one and
 * subtract in the other.
 */
#include "economy/upgrades/UpgradeData.h"

#include "core/text/ShortNumbers.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"

FIELDS(UpgradeData)

Sprite* UpgradeData::Description::HintIcon() const {
    // Without subicons the main icon stands in, since front() needs an entry.
    return hintSubIcon && !Subicons.empty() ? Subicons.front().Icon : Icon;
}

void UpgradeData::Init(EntityBase& entity) { owner = &entity; }
EntityBase* UpgradeData::Owner() const { return owner; }
ComponentJobQueueData* UpgradeData::Jobs() const { return owner ? owner->GetData<ComponentJobQueueData>() : nullptr; }

void UpgradeData::Activate() {
    // The owner is tested before the flag changes, so a call that comes too early leaves the
    // upgrade inactive and a later one can still succeed.
    if (owner && !std::exchange(isActive, true)) OnActivated();
}

void UpgradeData::Deactivate() {
    if (std::exchange(isActive, false)) OnDeactivated();
}

UpgradeData::Description UpgradeData::GetDescription() const {
    Description description;
    if (owner) description.Icon = owner->GetEntityData().icon;
    // The class name is the text key, so renaming a class means renaming its text.
    description.Help = Language::Get(DynamicType().name);
    return description;
}

std::string UpgradeData::MultiplierToText(float multiplier) {
    // The format supplies the sign, so the number is made absolute: 0.8 gives 20 after the "-".
    return Format(multiplier >= 1 ? "+{0}%" : "-{0}%", RoundTo(std::abs(multiplier - 1) * 100));
}

std::string UpgradeData::AddToText(double added) {
    return (added >= 0 ? "+" : "-") + ToStringShortened(std::abs(added));
}

Sprite* UpgradeData::IconOf(const ItemData* kind) { return kind ? kind->icon.Get() : nullptr; }

std::vector<UpgradeData::IconWithText> UpgradeData::IconsOfChanges(const ItemList& changes) {
    std::vector<IconWithText> icons;
    for (const Item& change : changes) icons.push_back({change.Icon(), AddToText(change.Count())});
    return icons;
}
