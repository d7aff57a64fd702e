/*
 * Keeps a yard's view in step with its jobs: the free bubble shows when there is neither a job nor
 * a drop, and the animator's flag is on while there is a job.
 */
#include "entities/producers/YardViewController.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityYard.h"

FIELDS(YardViewController, anim, useBubble)

void YardViewController::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<EntityYard*>(entity);
    if (!owner) return;
    if (useBubble) AddFreeBubble(*owner);
    EntityYard::OnStart.AddOnce<&YardViewController::OnYardChanged>(this);
    EntityYard::OnReady.AddOnce<&YardViewController::OnYardChanged>(this);
    EntityYard::OnIdle.AddOnce<&YardViewController::OnYardChanged>(this);
}

void YardViewController::OnYardChanged(EntityYard& yard) {
    // The events are shared by all yards, so those of the others are dropped here.
    if (owner == &yard) CheckState();
}

void YardViewController::CheckState() {
    if (!owner) return;
    ShowFreeBubble(!owner->JobsGotJob() && !owner->JobsGotDrop());
    if (anim) anim->SetBool(On, owner->JobsGotJob());
}
