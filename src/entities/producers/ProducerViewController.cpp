/*
 * Keeps the free bubble and the animators in step with a producer. Init subscribes to the
 * producers' events, OnProducerChanged picks out those of the owner, and CheckState reads the
 * state afresh, so it can run at any time and any number of times.
 */
#include "entities/producers/ProducerViewController.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityProducer.h"

FIELDS(ProducerViewController, animators, useFreeBubble)
METHODS(ProducerViewController, CheckState)
FIELDS(FactoryViewController)

void ProducerViewController::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<IEntityProducer*>(entity);
    // An entity that is no producer leaves the owner null, and CheckState then does nothing.
    if (!owner) return;
    if (useFreeBubble) AddFreeBubble(*entity, FreeBubbleIcon(*entity));
    EntityProducer::OnStart.AddOnce<&ProducerViewController::OnProducerChanged>(this);
    EntityProducer::OnReady.AddOnce<&ProducerViewController::OnProducerChanged>(this);
    // Products may also leave without a bubble of theirs, whose going would bring this one's group back.
    EntityProducer::OnIdle.AddOnce<&ProducerViewController::OnProducerChanged>(this);
}

void ProducerViewController::OnProducerChanged(EntityProducer& producer) {
    // The events are shared by all producers, so this view also hears of others.
    if (owner.Id() == producer.Id()) CheckState();
}

void ProducerViewController::CheckState() {
    if (!owner) return;
    bool isWorking = owner->IsWorking();
    // Waiting products keep the bubble away even when no job runs.
    ShowFreeBubble(!isWorking && !owner->IsReady());
    for (Animator* animator : animators) {
        if (!animator || !animator->IsActiveAndEnabled() || !animator->Controller()) break;
        animator->SetBool(On, isWorking);
    }
}
