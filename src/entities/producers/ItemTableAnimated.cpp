/*
 * Picks one animator state from two lists: the stage of the running job chooses from one, the
 * count of the first waiting product from the other. The queue's events lead to Refresh, which
 * plays a state only when its index differs from the last one played.
 */
#include "entities/producers/ItemTableAnimated.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/producers/JobStages.h"
#include "state/entities/EntityBase.h"

FIELDS(ItemTableAnimated, Anims, StageAnimations, DropCountAnimations)

void ItemTableAnimated::Init(EntityBase* entity, EntityData&) {
    owner = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
    // Without a queue nothing is subscribed, so Refresh can use the owner unchecked.
    if (!owner) return;
    owner->OnProduceBegin.AddOnce<&ItemTableAnimated::RefreshFull>(this);
    owner->OnProduceFinish.AddOnce<&ItemTableAnimated::ResetIndex>(this);
    owner->OnProduceUpdate.AddOnce<&ItemTableAnimated::Refresh>(this);
    owner->OnDropUpdate.AddOnce<&ItemTableAnimated::Refresh>(this);
    RefreshFull();
}

EntityProduction* ItemTableAnimated::Drop() const { return owner ? owner->FirstDrop() : nullptr; }
bool ItemTableAnimated::TryClaim() { return owner && owner->ClaimDrop({.one = true}); }

void ItemTableAnimated::RefreshFull() {
    // Both lists share one remembered index: index 0 of the new list would else pass for the state
    // already playing.
    ResetIndex();
    Refresh();
}

void ItemTableAnimated::Refresh() {
    EntityJob* job = owner->GetCurrentJob();
    const std::vector<StringHashed>& states = job ? StageAnimations : DropCountAnimations;
    if (states.empty() || !Anims) return;
    int count = int(states.size()), waiting = Drop() ? TruncateTo<int>(Drop()->Count) : 0;
    // With three count states, five waiting pieces give index 2.
    int index = job ? JobStages::Frame(*job, count) : std::clamp(waiting, 0, count - 1);
    if (std::exchange(indexPrevious, index) != index) Anims->Play(states[size_t(index)]);
}
