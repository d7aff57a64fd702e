/*
 * Builds a product from an item kind, where null becomes Item::NoKind, or from a recipe's output.
 */
#include "economy/production/EntityDrop.h"

#include "economy/production/ItemCraftData.h"

EntityDrop::EntityDrop(const ItemData* kind, double count) : EntityProduction(Item::NoKind, count) { SetAsItem(kind); }
EntityDrop::EntityDrop(const ItemCraftData& recipe) : EntityProduction(recipe.Item.Id(), recipe.Item.Count()) {}
