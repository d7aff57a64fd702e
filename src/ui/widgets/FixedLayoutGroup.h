#pragma once

#include "engine/ui/LayoutGroup.h"

// Puts each child on a marker, turned as that is; children beyond the markers share the last one. Markers that are
// children themselves have a layout element that is ignored.
class FixedLayoutGroup : public LayoutGroup {
    OBJECT(FixedLayoutGroup, LayoutGroup)
public:
    void Arrange(Axis axis) override;

private:
    std::vector<Ref<SceneObject>> Positions;
};
