/*
 * Registers the waypoint graph as the field named Path.
 */
#include "town/units/UnitPathMono.h"

#include "engine/object/Fields.h"

FIELDS(UnitPathMono, Path)
