/*
 * Supplies the frame tween with its property by reading and writing the size delta.
 */
#include "presentation/tweens/TweenSize.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(TweenSize)

Vector2 TweenSize::Read(const Frame& frame) const { return frame.SizeDelta(); }

void TweenSize::Write(Frame& frame, Vector2 value) const { frame.SetSizeDelta(value); }
