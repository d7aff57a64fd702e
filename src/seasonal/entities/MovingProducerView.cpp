/*
 * Gives an entity's bubble the icon of its request, or none when the entity isn't a moving
 * producer.
 */
#include "seasonal/entities/MovingProducerView.h"

#include "engine/object/Fields.h"
#include "seasonal/entities/EntityMovingProducer.h"

FIELDS(MovingProducerView)

Sprite* MovingProducerView::FreeBubbleIcon(const EntityBase& entity) const {
    auto* producer = dynamic_cast<const EntityMovingProducer*>(&entity);
    return producer ? producer->Request().Icon() : nullptr;
}
