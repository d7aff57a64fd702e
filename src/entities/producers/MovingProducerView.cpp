/*
 * Supplies the icon that the base's Init puts into the free bubble: that of a moving producer's
 * request, or none for other entities.
 */
#include "entities/producers/MovingProducerView.h"

#include "engine/object/Fields.h"
#include "entities/producers/EntityMovingProducer.h"

FIELDS(MovingProducerView)

Sprite* MovingProducerView::FreeBubbleIcon(const EntityBase& entity) const {
    auto* producer = dynamic_cast<const EntityMovingProducer*>(&entity);
    return producer ? producer->Request().Icon() : nullptr;
}
