/*
 * Registers the authored settings of a queue and picks its collect icon, reading the shared
 * default anew on each call.
 */
#include "economy/production/ComponentJobQueueSettings.h"

#include "economy/production/ComponentJobQueue.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"

FIELDS(ComponentJobQueueSettings, SlotPrice, CustomCollector)

Sprite* ComponentJobQueueSettings::CollectorImage() const {
    return CustomCollector ? CustomCollector : ComponentJobQueue::Instance().DefaultCollector;
}
