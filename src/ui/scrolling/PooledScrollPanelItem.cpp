/*
 * Lists no fields for the row view; its data arrives through SetData.
 */
#include "ui/scrolling/PooledScrollPanelItem.h"

#include "engine/object/Fields.h"

FIELDS(PooledScrollPanelItem)
