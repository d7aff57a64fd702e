#pragma once

#include "world/map/IMapObject.h"

class IMapObjectSafety : public virtual IMapObject {
public:
    // It keeps others off the ring of cells around it.
    virtual bool UseSafety() const = 0;
};
