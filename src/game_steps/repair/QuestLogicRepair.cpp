/*
 * Finds the entity that a repair objective is about and describes it for the quest. InitObjectives
 * keeps it in ent only if the derived class's Fits accepts it, and ShouldAbandon goes by ent, so
 * its answer means something only after that call. Derived classes also supply IsTargetRepaired
 * and may replace FindTarget.
 */
#include "game_steps/repair/QuestLogicRepair.h"

#include "camera/ExShow.h"
#include "core/language/ExLocalization.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicRepair, Target)

static constexpr std::string_view notUnlockable = "does not implement interface EntityDatabase.IUnlockable";

std::string QuestLogicRepair::Autoname() const { return Base::Autoname() + (Target ? ": " + Target->Name() : ""); }

EntityBase* QuestLogicRepair::FindTarget() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    return farm && Target ? farm->GetEntity(Target.Get()) : nullptr;
}

void QuestLogicRepair::InitObjectives(bool forced) {
    Base::InitObjectives(forced);
    // Kept apart from ent so that the warning can tell a missing entity from one of an unsuitable
    // kind.
    EntityBase* found = FindTarget();
    ent = found && Fits(*found) ? found : nullptr;
    if (ent) return;
    Log::Warning(Format("Entity {0} {1}", Target ? Target->Name() : "?", found ? notUnlockable : "not found in scene!"),
                 this);
}

std::optional<QuestActions::Objective> QuestLogicRepair::GetObjectivesInfo() {
    if (!Target) return {};
    return QuestActions::Objective(this,
                                   Language::Get("QuestRepairEntity", ExLocalization::CapitalLocalize(Target->Name())),
                                   Target->icon.Get(), IsTargetRepaired());
}

// Searches anew instead of using ent, so it follows the map as it is now.
void QuestLogicRepair::Show() { ExShow::ShowObject(OwnerActions(), FindTarget()); }

std::string QuestLogicRepair::GetObjectivesCorrect() {
    if (!Target) return "Target is not specified";
    // Asks the kind and not an entity, so this check needs no map.
    return Fits(*Target) ? "" : Format("Target {0}", notUnlockable);
}
