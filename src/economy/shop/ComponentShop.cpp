/*
 * Registers the shop component with an empty field list, as it adds no authored data.
 */
#include "economy/shop/ComponentShop.h"

#include "engine/object/Fields.h"

FIELDS(ComponentShop)
