/*
 * Names a group after the first of its entity kinds that isn't null, or else as the base class
 * does.
 */
#include "tourists/clickers/EntityGroup.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"

FIELDS(EntityGroup, Clickers)

std::string EntityGroup::Autoname() const {
    for (const EntityData* kind : Clickers)
        if (kind) return kind->Name();
    return Base::Autoname();
}
