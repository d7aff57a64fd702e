#pragma once

#include "entities/producers/IdleBubbleView.h"

class EntityProducer;
class IEntityProducer;
namespace Engine {
class Animator;
}

// Shows whether a producer works: its animators run while it does, and it sleeps while it neither works nor is ready.
class ProducerViewController : public IdleBubbleView {
    OBJECT(ProducerViewController, IdleBubbleView)
public:
    void Init(EntityBase* entity, EntityData& kind) override;
    void CheckState() override;

protected:
    std::vector<Ref<Animator>> animators;  // those after one that doesn't run are left alone

    // In the bubble over an idle producer, if that type shows one.
    virtual Sprite* FreeBubbleIcon(const EntityBase&) const { return nullptr; }

private:
    void OnProducerChanged(EntityProducer& producer);

    bool useFreeBubble = true;

    Ref<IEntityProducer> owner;
};

// The name under which the views of factories carry it.
class FactoryViewController : public ProducerViewController {
    OBJECT(FactoryViewController, ProducerViewController)
};
