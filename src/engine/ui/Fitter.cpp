/*
 * Sets a frame's laid-out size to its content's preferred size on the axes switched on.
 */
#include "engine/ui/Fitter.h"

#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(Fitter, width, height)

void Fitter::Fit(Axis axis) {
    if (axis == AxisX ? width : height)
        GetFrame().SetLaidOutSize(axis, Layout::ContentSize(GetFrame(), axis).preferred);
}

}
