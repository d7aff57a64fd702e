/*
 * The table of all entity kinds, registered as "entities". Look-ups by behaviour start from a
 * class and go through its type object, and the component manager can be reached from here too.
 */
#pragma once

#include "core/data/Database.h"
#include "state/entities/ComponentManager.h"
#include "state/entities/EntityData.h"

class EntityDatabase : public DatabaseOf<EntityDatabase, EntityData, EntityCategorySettings> {
    OBJECT(EntityDatabase, Database)
public:
    EntityDatabase() : DatabaseOf("entities") {}

    // Of exactly that class, in table order.
    std::vector<EntityData*> GetByBehaviour(const TypeInfo& behaviour) const;
    template <class T> std::vector<EntityData*> GetByBehaviour() const { return GetByBehaviour(T::StaticType()); }

    static ComponentManager& Components() { return ComponentManager::Instance(); }
};
