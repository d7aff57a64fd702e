/*
 * Registers Name, the one member that all category settings share.
 */
#include "core/data/DatabaseSettings.h"

#include "engine/object/Fields.h"

FIELDS(DatabaseSettings, Name)
