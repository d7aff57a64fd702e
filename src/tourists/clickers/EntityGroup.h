#pragma once

#include "tourists/clickers/ClickerGroup.h"

class EntityData;

// Its members are entity kinds that behave as EntityClicker. They are saved, and need no spawn area.
class EntityGroup : public ClickerGroupOf<Ref<EntityData>> {
    OBJECT(EntityGroup, ClickerGroup)
public:
    std::string Autoname() const override;
};
