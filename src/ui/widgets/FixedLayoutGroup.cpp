/*
 * Copies the world position and rotation of the markers onto the children, matched by index.
 */
#include "ui/widgets/FixedLayoutGroup.h"

#include "engine/object/Fields.h"

FIELDS(FixedLayoutGroup, Positions)

void FixedLayoutGroup::Arrange(Axis axis) {
    // A marker sets both coordinates at once, so one axis pass does it all.
    if (axis != AxisY || Positions.empty()) return;
    for (size_t i = 0; i < Members().size(); ++i) {
        const SceneObject* marker = Positions[std::min(i, Positions.size() - 1)];
        if (!marker) continue;
        SceneObject& child = Members()[i]->GetObject();
        child.SetRotation(marker->Rotation());
        child.SetPosition(marker->Position());
    }
}
