/*
 * Makes onTap a field that data can fill with handlers.
 */
#include "world/map/OnTapListener.h"

#include "engine/object/Fields.h"

FIELDS(OnTapListener, onTap)
