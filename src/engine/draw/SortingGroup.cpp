/*
 * Looks for the group around an object by climbing its parents, and passes over those that are
 * switched off.
 */
#include "engine/draw/SortingGroup.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(SortingGroup, sortingLayer, sortingOrder)

SortingGroup* SortingGroup::Around(const SceneObject* object) {
    for (; object; object = object->Parent())
        for (Component* component : object->Components())
            if (auto* group = dynamic_cast<SortingGroup*>(component); group && group->IsActiveAndEnabled())
                return group;
    return nullptr;
}

}
