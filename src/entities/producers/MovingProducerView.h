#pragma once

#include "entities/producers/ProducerViewController.h"

// While its moving producer is hungry, a bubble shows what it asks for.
class MovingProducerView : public ProducerViewController {
    OBJECT(MovingProducerView, ProducerViewController)
protected:
    Sprite* FreeBubbleIcon(const EntityBase& entity) const override;
};
