/*
 * Registers the store port, which has no fields to list.
 */
#include "services/store/AppStore.h"

#include "engine/object/Fields.h"

FIELDS(AppStore)
