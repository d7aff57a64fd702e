/*
 * Walks the whole table at each call and compares types by address; no result is kept.
 */
#include "state/entities/EntityDatabase.h"

#include "engine/object/Fields.h"

FIELDS(EntityDatabase)

std::vector<EntityData*> EntityDatabase::GetByBehaviour(const TypeInfo& behaviour) const {
    std::vector<EntityData*> found;
    for (EntityData* kind : *this)
        if (&kind->GetBehaviour() == &behaviour) found.push_back(kind);
    return found;
}
