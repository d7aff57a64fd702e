#pragma once

#include "engine/scene/Component.h"

class Area;

// The work that is seen on an area while its timer runs. It is authored for one cell, and stretched over the area.
class ZoneProgressAnimation : public Component {
    OBJECT(ZoneProgressAnimation, Component)
public:
    virtual void Init(Area& area);
    virtual void DestroyAnimated() { Destroy(&GetObject()); }
};

// Its children spread over the area, but keep their size. They must not be turned: what is inside them may.
class ZoneProgressCrew : public ZoneProgressAnimation {
    OBJECT(ZoneProgressCrew, ZoneProgressAnimation)
public:
    void Init(Area& area) override;
};
