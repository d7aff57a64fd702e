#pragma once

#include "engine/scene/Component.h"

class Area;

// A part of an area's own object. The manager gives it its owner when the map has its grid.
class AreaPrefab : public Component {
    OBJECT(AreaPrefab, Component)
public:
    Ref<Area> Owner;

    void Init(Area& owner);

protected:
    virtual void Init() {}
};

namespace Engine {
class Image;
}

class AreaPrefabPlane : public AreaPrefab {
    OBJECT(AreaPrefabPlane, AreaPrefab)
public:
    Ref<Image> Img;  // nothing reads these two
    float Spacing = 0;
};
