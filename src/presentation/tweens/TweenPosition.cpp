/*
 * Supplies the frame tween with its property by reading and writing the frame's anchored position.
 */
#include "presentation/tweens/TweenPosition.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(TweenPosition)

Vector2 TweenPosition::Read(const Frame& frame) const { return frame.AnchoredPosition(); }

void TweenPosition::Write(Frame& frame, Vector2 value) const { frame.SetAnchoredPosition(value); }
