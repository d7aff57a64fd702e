/*
 * Scales three turning speeds by the frame's time before each turn.
 */
#include "presentation/behaviours/Rotator3D.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(Rotator3D, RotationSpeed)

void Rotator3D::OnFrame() { GetObject().Rotate(RotationSpeed * Clock::Delta()); }
