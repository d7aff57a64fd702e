/*
 * Centres an object on an area and scales it to the area's width and depth.
 */
#include "world/areas/visuals/ZoneProgressAnimation.h"

#include "engine/object/Fields.h"
#include "world/areas/Area.h"

FIELDS(ZoneProgressAnimation)
FIELDS(ZoneProgressCrew)

void ZoneProgressAnimation::Init(Area& area) {
    GetObject().SetPosition(area.Center());
    GetObject().SetLocalScale({area.Size.x, 1, area.Size.z});
}

void ZoneProgressCrew::Init(Area& area) {
    Base::Init(area);
    // The inverse cancels the scale just set by the base: over an area of 4 by 2 a child gets
    // 0.25, 1, 0.5.
    for (SceneObject* child : GetObject().Children()) child->SetLocalScale(1.f / GetObject().LocalScale());
}
