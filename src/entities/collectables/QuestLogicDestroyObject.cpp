/*
 * Fixes the target at generation as the number of entities of the listed kinds on the current
 * farm, then counts such entities as they are destroyed. The destroy event is shared by entities
 * of any kind, so OnEntityDestroy drops those that go with a clearing farm and WorthOf weighs the
 * rest. The icon and Show go by the first listed kind still present.
 */
#include "entities/collectables/QuestLogicDestroyObject.h"

#include "camera/ExShow.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "entities/construction/EntityBuilder.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicDestroyObject_Objective, targets)
FIELDS(QuestLogicDestroyObject, local)
CONSTANTS(QuestLogicDestroyObject, Name)

// A site that has its place counts for the building that it becomes; one under the finger may never be bought.
void QuestLogicDestroyObject_Objective::OnGenerate() {
    // Reset first: without a farm it stays 0, and ShouldAbandon drops the quest.
    TargetsCount = 0;
    const PlayerEntities* farm = PlayerEntities::Current();
    if (!farm) return;
    for (const EntityData* kind : targets)
        for (const EntityBase* entity : farm->GetEntities(kind))
            if (auto* site = dynamic_cast<const EntityBuilder*>(entity); !site || site->IsSet()) ++TargetsCount;
}

EntityData* QuestLogicDestroyObject_Objective::FirstPresentKind() const {
    if (const PlayerEntities* farm = PlayerEntities::Current())
        for (EntityData* kind : targets)
            if (farm->CountOf(kind) > 0) return kind;
    return nullptr;
}

int QuestLogicDestroyObject_Objective::WorthOf(const EntityBase& entity) const {
    // A site carries the data of its future building and would match by kind. It is destroyed when
    // that building takes its place, which must not count as a removal.
    if (dynamic_cast<const EntityBuilder*>(&entity)) return 0;
    // With a kind listed twice and 4 entities of it, OnGenerate has counted 8; each removal is
    // worth 2, so the fourth reaches the target.
    return int(std::ranges::count(targets, &entity.GetEntityData(), &Ref<EntityData>::Get));
}

void QuestLogicDestroyObject::StartCounting() {
    EntityBase::OnEntityDestroy.AddOnce<&QuestLogicDestroyObject::OnEntityDestroy>(this);
}

void QuestLogicDestroyObject::OnEntityDestroy(EntityBase& entity, bool isClearing) {
    if (!isClearing) CountRemoval(entity);
}

void QuestLogicDestroyObject::StopCounting() {
    EntityBase::OnEntityDestroy.Remove<&QuestLogicDestroyObject::OnEntityDestroy>(this);
}

std::optional<QuestActions::Objective> QuestLogicDestroyObject::GetObjectivesInfo() {
    if (!Obj()) return std::nullopt;
    const EntityData* kind = Obj()->FirstPresentKind();
    return QuestActions::Objective(this, Language::Get(local), Language::Get(local + "_hint"),
                                   kind ? kind->icon.Get() : nullptr, Obj()->Progress, Obj()->TargetsCount);
}

void QuestLogicDestroyObject::Show() {
    if (const EntityData* kind = Obj() ? Obj()->FirstPresentKind() : nullptr) ExShow::ShowObject(Root(), kind);
    else ExShow::ShowObject(Root(), InputRestrictions::Getters());
}
