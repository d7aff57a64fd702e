/*
 * Turns its object in proportion to the frame's time, whatever the frame rate.
 */
#include "presentation/behaviours/Rotator.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(Rotator, RotationSpeed)

void Rotator::OnFrame() { GetObject().Rotate({0, 0, RotationSpeed * Clock::Delta()}); }
