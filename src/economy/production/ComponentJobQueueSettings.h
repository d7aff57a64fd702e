#pragma once

#include "core/formulas/Expression.h"
#include "state/entities/ComponentSettings.h"

namespace Engine {
class Sprite;
}

class ComponentJobQueueSettings : public ComponentSettings {
    OBJECT(ComponentJobQueueSettings, ComponentSettings)
public:
    // In premium currency; i is 1 for the first waiting place beyond the basic ones.
    Expression SlotPrice = "i * 10";
    Ref<Sprite> CustomCollector;

    // The icon of the collect action: the kind's own, else that of all queues.
    Sprite* CollectorImage() const;
};
