/*
 * Lets an object on the map react to being selected and deselected.
 */
#pragma once

#include "world/map/IMapObject.h"

class IMapObjectSelectable : public virtual IMapObject {
public:
    virtual void Select() = 0;
    virtual void Deselect() = 0;
};
