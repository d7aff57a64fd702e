#pragma once

#include "world/map/MapPlacement.h"

// The layer of Map that keeps the one selected object.
class MapSelection : public MapPlacement {
    OBJECT(MapSelection, MapPlacement)
public:
    using MapObjectEventHandler = Event<IMapObject&>;
    // After the selection has changed.
    static inline MapObjectEventHandler OnObjectSelect, OnObjectDeselect;

    static IMapObject* CurrentSelected() { return selected; }
    void SelectMapObject(IMapObject* target);
    // A drag is accepted first; when that is refused, which it never is by force, the object stays selected.
    void DeselectCurrentMapObject(bool forced);
    // Unless the target is the selected object, or lies below it.
    void DeselectCurrentMapObject(const SceneObject* target, bool forced);

    // True when no drag runs any more.
    virtual bool DragAccept(bool forced) = 0;

protected:
    void OnDestroy() override { selected = nullptr; }
    // It was destroyed, and nobody has deselected it since.
    static bool IsSelectionLost() { return selected.Id() != 0 && !selected; }

private:
    static inline Ref<IMapObject> selected;
};
