/*
 * Sizes the parts of a tent to a footprint and sets its animator's flags. SetSize rounds the
 * footprint and stores it, then Resize applies it to whichever parts are assigned.
 */
#include "entities/construction/TentShape.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "entities/construction/TentTapeViewController.h"

FIELDS(TentShape, scalable, resizable, proportional, tapes, animator, defaultSize)

// A flat kind has no height to stretch to, or to divide by: such an axis stays as it is.
static void ScaleAlong(SceneObject& object, Vector3 size, auto scaleFor) {
    Vector3 scale = object.LocalScale();
    for (int axis = 0; axis < 3; ++axis)
        if (size[axis] > 0) scale[axis] = scaleFor(size[axis]);
    object.SetLocalScale(scale);
}

void TentShape::TakeDownAllIn(SceneObject& container) {
    // Goes through a copy, because destroying a child changes the container's own list.
    for (SceneObject* child : std::vector(container.Children())) DestroyNow(child);
}

Vector3 TentShape::Normalized(Vector3 size) {
    // Sides become whole and at least 1, so 2.4 by 0 turns into 3 by 1. Height is kept and may be
    // 0.
    return {std::max(std::ceil(size.x), 1.f), size.y, std::max(std::ceil(size.z), 1.f)};
}

void TentShape::SetSize(Vector3 value) {
    size = Normalized(value);
    Resize();
}

void TentShape::Resize() {
    if (scalable) ScaleAlong(*scalable, size, std::identity());
    if (resizable) resizable->SetSizeDelta({size.x, size.z});
    // Length times scale comes to the mean side: length 2 with mean 3 gives 1.5.
    for (SceneObject* part : proportional)
        if (part) ScaleAlong(*part, size, [&](float length) { return MeanSide(size) / length; });
    for (TentTapeViewController* tape : tapes)
        if (tape) tape->SetScale(size);
}

void TentShape::IsComplete(bool value) {
    if (animator) animator->SetBool("isComplete", value);
}

void TentShape::IsFinished() {
    if (animator) animator->SetBool("isFinished", true);
}
