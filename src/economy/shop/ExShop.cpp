/*
 * Answers shop questions about an entity kind by passing them on to its ComponentShopData. The
 * functions go through ShopOf, and where that yields nothing they return a neutral result, so
 * callers need no null check for the kind or the component. Packs and parents can still come back
 * null.
 */
#include "economy/shop/ExShop.h"

#include "economy/shop/ComponentShopData.h"
#include "state/entities/EntityData.h"

static const ComponentShopData* ShopOf(const EntityData* kind) {
    return kind ? kind->GetData<ComponentShopData>() : nullptr;
}

namespace ExShop {

EntityBuildData* GetPack(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->GetPack(player) : nullptr;
}

// Here count comes before population, while ComponentShopData::GetPackLast takes population first.
// All are ints, so swapped arguments compile.
EntityBuildData* GetPack(const EntityData* kind, int level, int count, int population) {
    return ShopOf(kind) ? ShopOf(kind)->GetPack(level, count, population) : nullptr;
}

CanBuyInfo CanBuy(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->CanBuy(player) : CanBuyInfo(CanBuyResult::FailNotBuyable);
}

Item Price(const EntityData* kind) { return ShopOf(kind) ? ShopOf(kind)->GetPrice() : Item(Item::CoinID(), 0); }
Item SellPrice(const EntityData* kind) { return ShopOf(kind) ? ShopOf(kind)->SellPrice() : Item(Item::CoinID(), 0); }

int GetBuildTime(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->GetBuildTime(player) : 0;
}

ItemList GetBuildReward(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->GetBuildReward(player) : ItemList();
}

EntityData* GetParent(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->GetParent(player) : nullptr;
}

int GetParentsRequired(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->GetParentsRequired(player) : 0;
}

// 0 stands for a kind that isn't sold as well as for one whose final limit is reached.
int GetMaximum(const EntityData* kind, const Player* player) {
    return ShopOf(kind) ? ShopOf(kind)->GetMaximum(player) : 0;
}

int GetMinLevel(const EntityData* kind) { return ShopOf(kind) ? ShopOf(kind)->GetMinLevel() : -1; }

}
