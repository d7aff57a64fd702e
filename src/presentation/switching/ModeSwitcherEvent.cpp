/*
 * Lists the members of the entry that data can fill.
 */
#include "presentation/switching/ModeSwitcherEvent.h"

#include "engine/object/Fields.h"

FIELDS(ModeSwitcherEvent, OnMode, IsSoft)
