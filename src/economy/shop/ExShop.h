/*
 * Declares shop queries that take an entity kind in place of its shop component, so callers can
 * ask about price, build time, limits and parents without looking that component up.
 */
#pragma once

#include "economy/shop/CanBuyInfo.h"
#include "state/items/Item.h"

class EntityBuildData;
class EntityData;
class Player;

// What ComponentShopData answers, asked of a kind. No kind, and one without that component, has no packs.
namespace ExShop {

EntityBuildData* GetPack(const EntityData* kind, const Player* player = nullptr);
EntityBuildData* GetPack(const EntityData* kind, int level, int count, int population);
CanBuyInfo CanBuy(const EntityData* kind, const Player* player = nullptr);

// Neither price takes a player, so both are worked out for the local one.
Item Price(const EntityData* kind);
Item SellPrice(const EntityData* kind);
int GetBuildTime(const EntityData* kind, const Player* player = nullptr);
ItemList GetBuildReward(const EntityData* kind, const Player* player = nullptr);
EntityData* GetParent(const EntityData* kind, const Player* player = nullptr);
int GetParentsRequired(const EntityData* kind, const Player* player = nullptr);
int GetMaximum(const EntityData* kind, const Player* player = nullptr);
int GetMinLevel(const EntityData* kind);

}
