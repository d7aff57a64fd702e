#pragma once

#include "engine/object/Ref.h"
#include "world/map/IMapObject.h"
#include "world/map/INodeChecker.h"

class IMapObjectDraggable : public virtual IMapObject {
public:
    // The object's own rules for each cell of its footprint. Asked often: hand out a list that is kept.
    virtual std::span<const Ref<INodeChecker>> GetNodeCheckers() const = 0;
    virtual bool Draggable() const = 0;
    // Once for a drag, however often the finger lets go and takes hold again.
    virtual void OnDragStart() = 0;
    virtual void OnDragEnd() = 0;
};
