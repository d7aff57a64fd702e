/*
 * Completes on the first upgrade with the index UpgradeIndex at a fitting local building, or at
 * the start if the player's buildings of that kind have it already. The event is global, so
 * OnUpgrade itself sorts out other indexes, other kinds and buildings that aren't local. Both ways
 * set the inherited isComplete, which also makes OnUpgrade ignore later upgrades.
 */
#include "game_steps/objectives/QuestLogicDoUpgrade.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicDoUpgrade, EntityType, UpgradeIndex)
CONSTANTS(QuestLogicDoUpgrade, Name, Description)

void QuestLogicDoUpgrade::StartListening() {
    heard.To<&QuestLogicDoUpgrade::OnUpgrade>(ComponentUpgradesData::OnUpgradeRecieved);
}

bool QuestLogicDoUpgrade::IsTakenEverywhere() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    // Without a kind the answer is no, so an objective for any building can't be found done here
    // and waits for an upgrade.
    if (!EntityType || !farm) return false;
    const auto owned = farm->GetEntities(EntityType.Get());
    // The test for an empty list is needed because all_of is true for one: a player without such a
    // building would otherwise be done at once.
    return !owned.empty() && std::ranges::all_of(owned, [this](EntityBase* entity) {
        const auto* upgrades = entity->GetData<ComponentUpgradesData>();
        return upgrades && upgrades->IsUpgradeTaken(UpgradeIndex);
    });
}

void QuestLogicDoUpgrade::OnObjectiveStart() {
    // Settled before the base class starts, so that it already finds isComplete set. A value that
    // is true is kept without looking at the buildings.
    isComplete = isComplete || IsTakenEverywhere();
    Base::OnObjectiveStart();
}

void QuestLogicDoUpgrade::OnUpgrade(ComponentUpgradesData& upgrades, int index) {
    const EntityBase* entity = upgrades.Entity();
    if (isComplete || index != UpgradeIndex || !entity || !ObjectiveParts::IsLocal(*entity)) return;
    if (EntityType && &entity->GetEntityData() != EntityType) return;
    isComplete = true;
    OnProgressUpdate();
    Complete();
}

std::optional<QuestActions::Objective> QuestLogicDoUpgrade::GetObjectivesInfo() {
    const std::string kind = EntityType ? EntityType->Name() : "";
    const std::string text = ObjectiveParts::KeyFor("QuestDoUpgrade", kind);
    // UpgradeIndex counts from 0, the text from 1: index 0 is shown as upgrade 1.
    return QuestActions::Objective(this, Language::Get(text, UpgradeIndex + 1, ExLocalization::CapitalLocalize(kind)),
                                   EntityType ? EntityType->icon.Get() : nullptr, isComplete);
}

void QuestLogicDoUpgrade::Show() { ExShow::ShowObject(OwnerActions(), EntityType.Get()); }
