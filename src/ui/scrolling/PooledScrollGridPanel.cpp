/*
 * Registers the grid panel's type, which adds no fields of its own.
 */
#include "ui/scrolling/PooledScrollGridPanel.h"

#include "engine/object/Fields.h"

FIELDS(PooledScrollGridPanel)
