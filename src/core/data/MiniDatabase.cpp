/*
 * Registers Name and Index, the members that all rows share.
 */
#include "core/data/MiniDatabase.h"

#include "engine/object/Fields.h"

FIELDS(MiniDatabaseSettings, Name, Index)
