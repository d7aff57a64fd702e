#pragma once

#include "engine/draw/Geometry.h"
#include "engine/ui/Widget.h"

namespace Engine {

// Changes the triangles of the graphic on its object each time that they are built, in the order of the parts.
class MeshModifier : public Widget {
    OBJECT(MeshModifier, Widget)
public:
    // Only while it runs, and never with an empty geometry.
    virtual void Modify(Geometry& geometry) = 0;

    void OnEnable() override { MarkForRebuild(); }
    void OnDisable() override { MarkForRebuild(); }
    void OnMemberAnimated() override { MarkForRebuild(); }

protected:
    void MarkForRebuild() const;
};

}
