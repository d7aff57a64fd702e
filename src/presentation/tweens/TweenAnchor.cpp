/*
 * Moves a frame's pivot and pins its anchors to the same value, though only the pivot is read
 * back.
 */
#include "presentation/tweens/TweenAnchor.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(TweenAnchor)

Vector2 TweenAnchor::Read(const Frame& frame) const { return frame.Pivot(); }

void TweenAnchor::Write(Frame& frame, Vector2 value) const {
    frame.SetPivot(value);
    frame.SetAnchors(Anchors::At(value));
}
