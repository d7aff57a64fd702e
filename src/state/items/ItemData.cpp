/*
 * Answers questions about one item kind, with tag names resolved through the item database.
 */
#include "state/items/ItemData.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/items/ItemDatabase.h"
#include "state/player/Player.h"

FIELDS(ItemCategorySettings, IsCurrency, IsUnique, DropEffect)
FIELDS(ItemData, BasicPrice, BasicTime, ExpOnUse, TagMask, Level, Rarity, iconDrop)

Sprite* ItemData::IconDrop() const { return iconDrop ? iconDrop : icon; }

bool ItemData::GotTag(std::string_view tag) const { return TagMask.Matches(ItemDatabase::Instance().MaskOf(tag)); }

bool ItemData::CanBeProduced(const Player& player) const {
    // The level is compared first, so subscribers aren't asked about a kind that is still locked.
    return player.Level() >= Level && OnCanBeProduced.All(true, player, *this);
}
