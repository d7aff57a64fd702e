/*
 * Hands one shared selection from object to object: the old one is let go first, where a running
 * drag can refuse, and only then is the new one stored, told and announced.
 */
#include "world/map/MapSelection.h"

#include "engine/object/Fields.h"
#include "world/map/IMapObjectSelectable.h"

FIELDS(MapSelection)

void MapSelection::SelectMapObject(IMapObject* target) {
    if (selected == target) return;
    DeselectCurrentMapObject(true);
    // Either a drag kept the old object, or a handler has already chosen another; both win over
    // the target.
    if (selected) return;
    selected = target;
    if (auto* selectable = dynamic_cast<IMapObjectSelectable*>(target)) selectable->Select();
    if (target) OnObjectSelect(*target);
}

void MapSelection::DeselectCurrentMapObject(bool forced) {
    Ref<IMapObject> leaving = selected;
    // A drag that ends deselects its object itself, and its callback may have begun the next one.
    if (!DragAccept(forced) || selected.Id() != leaving.Id()) return;
    // Emptied before the callbacks, so they find nothing selected.
    IMapObject* object = std::exchange(selected, nullptr);
    if (auto* selectable = dynamic_cast<IMapObjectSelectable*>(object)) selectable->Deselect();
    if (object) OnObjectDeselect(*object);
}

void MapSelection::DeselectCurrentMapObject(const SceneObject* target, bool forced) {
    if (!selected || !target || !target->IsChildOf(selected->GetSceneObject())) DeselectCurrentMapObject(forced);
}
