/*
 * Supplies the icon of a moving producer's request for its bubble, and null for any other entity.
 */
#include "economy/producers/MovingProducerView.h"

#include "economy/producers/EntityMovingProducer.h"
#include "engine/object/Fields.h"

FIELDS(MovingProducerView)

Sprite* MovingProducerView::FreeBubbleIcon(const EntityBase& entity) const {
    auto* producer = dynamic_cast<const EntityMovingProducer*>(&entity);
    return producer ? producer->Request().Icon() : nullptr;
}
