#pragma once

#include "world/map/IClickChargeable.h"
#include "world/map/IClickable.h"

// A component whose object stands on the map. The interfaces that extend it derive virtually.
class IMapObject : public virtual IClickable, public virtual IClickChargeable {
public:
    // In cells: x and z are the footprint, which a flip swaps, and y is the height.
    virtual Vector3 GetSize(bool applyFlip) const = 0;
    // It can't be tapped through the cells that it covers or hides.
    virtual bool UnclickableByNode() const = 0;
    virtual bool IsFlipped() const = 0;
    // Applied to the map, a flip stamps the object anew, or restarts its drag.
    virtual void SetFlipped(bool flipped, bool applyToMap) = 0;
    virtual bool IsFlipable() const = 0;
    virtual bool IsClickable() const = 0;
    // It moves by itself, and is never stamped on the grid.
    virtual bool IsDynamic() const = 0;
};
