/*
 * Derives the quest's target from the garbage that can be clicked when the objective is generated,
 * then feeds removals from EntityGarbage::OnRemoved to the shared counting. Being clickable
 * matters for the target and for Show, but not for the count, where any garbage is worth 1.
 */
#include "entities/collectables/QuestLogicClearGarbage.h"

#include "camera/ExShow.h"
#include "core/ExIcons.h"
#include "core/language/Language.h"
#include "entities/collectables/EntityGarbage.h"
#include "state/entities/PlayerEntities.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(QuestLogicClearGarbage_Objective, Koef, MinAmount, MaxAmount)
FIELDS(QuestLogicClearGarbage)
CONSTANTS(QuestLogicClearGarbage, Name)

static InputRestrictions::Getters ReachableGarbage() {
    // Stays empty without a current farm. Garbage without a map component is left out as well.
    InputRestrictions::Getters found;
    if (const PlayerEntities* farm = PlayerEntities::Current())
        for (EntityGarbage* garbage : farm->GetEntities<EntityGarbage>())
            if (auto* map = garbage->GetData<ComponentMapObjectData>(); map && map->IsClickable())
                found.emplace_back(garbage);
    return found;
}

void QuestLogicClearGarbage_Objective::OnGenerate() {
    const int reachable = int(ReachableGarbage().size());
    // With MinAmount 3, Koef 0.5 and 13 in reach it asks for 3 + 0.5 * 10 = 8. With 1 in reach the
    // formula gives 2, but the last term caps it at 1; a target under MinAmount is what makes
    // ShouldAbandon drop the quest.
    GarbageCount = std::min({MaxAmount, RoundTo(float(MinAmount) + Koef * float(reachable - MinAmount)), reachable});
}

int QuestLogicClearGarbage_Objective::WorthOf(const EntityBase& entity) const {
    return dynamic_cast<const EntityGarbage*>(&entity) ? 1 : 0;
}

void QuestLogicClearGarbage::StartCounting() {
    EntityGarbage::OnRemoved.AddOnce<&QuestLogicClearGarbage::OnRemoved>(this);
}

void QuestLogicClearGarbage::OnRemoved(EntityGarbage& garbage) { CountRemoval(garbage); }

void QuestLogicClearGarbage::StopCounting() {
    EntityGarbage::OnRemoved.Remove<&QuestLogicClearGarbage::OnRemoved>(this);
}

std::optional<QuestActions::Objective> QuestLogicClearGarbage::GetObjectivesInfo() {
    if (!Obj()) return std::nullopt;
    return QuestActions::Objective(this, Language::Get("QuestClearGarbage"), Language::Get("QuestClearGarbage_hint"),
                                   ExIcons::GetSprite(Icons::basket_start), Obj()->Progress, Obj()->GarbageCount);
}

void QuestLogicClearGarbage::Show() { ExShow::ShowObject(Root(), ReachableGarbage()); }
