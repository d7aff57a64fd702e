#pragma once

#include "core/ILeveled.h"
#include "core/data/SoundId.h"
#include "economy/shop/CanBuyInfo.h"
#include "economy/shop/ComponentShop.h"
#include "economy/shop/EntityBuildData.h"
#include "state/entities/ComponentData.h"

class Player;

// Makes an entity kind buyable. Its packs ascend by level; of those that a player has reached, the one with the
// lowest limit that still has room sets the price, and the last one the limit.
//
//     "SHOP": { "shopPacks": [
//         { "level": 2, "maxSelfCount": 1, "Item": { "item": "coins", "count": 100 }, "time": 30 },
//         { "level": 6, "maxSelfCount": 2, "Item": { "item": "coins", "count": 900 }, "time": 600 } ] }
//
// No player means the local one.
class ComponentShopData : public ComponentData<ComponentShop>, public ILeveled {
    OBJECT(ComponentShopData, ComponentData)
public:
    // Population limits nothing in this game.
    static constexpr int Population = std::numeric_limits<int>::max();

    // Subscribers hand on a flag, which starts true, and the text key of their refusal.
    static inline Event<EntityData&, bool& /*canBuy*/, std::string& /*message*/> OnCanBuy;

    const std::vector<Owned<EntityBuildData>>& ShopPacks() const { return shopPacks; }
    // With so many packs of default values in place of its own.
    void RefreshShopPacks(int count);
    // Empty for none.
    std::string_view SoundOnPurchase() const { return Trim(soundOnPurchase); }

    // The pack that applies to the next purchase. Entities that are packed away or temporary don't count.
    EntityBuildData* GetPack(const Player* player = nullptr) const;
    EntityBuildData* GetPack(int level, int count, int population) const;

    // The last pack within reach, which sets the limit. Entities that are packed away count. What stands in the way of
    // a purchase is added to the result.
    EntityBuildData* GetPackLast(const Player* player = nullptr) const;
    EntityBuildData* GetPackLast(CanBuyResult& result, const Player* player = nullptr) const;
    EntityBuildData* GetPackLast(int level, int population, int count) const;
    EntityBuildData* GetPackLast(CanBuyResult& result, int level, int population, int count) const;

    // The first pack that needs a higher level.
    EntityBuildData* GetPackClosest(const Player* player = nullptr) const;
    EntityBuildData* GetPackClosest(CanBuyResult& result, const Player* player = nullptr) const;
    EntityBuildData* GetPackClosest(int level) const;
    EntityBuildData* GetPackClosest(CanBuyResult& result, int level) const;

    // The price is not looked at.
    CanBuyInfo CanBuy(const Player* player = nullptr) const;
    // On the map and packed away: what counts against the limit.
    int OwnedCount(const Player* player = nullptr) const;

    // -1 without packs.
    int GetMinLevel() const;
    int Level() const override { return GetMinLevel(); }

    // Of the pack that applies; without one no coins, 0 or nothing. The stacks are the pack's own.
    Item GetPrice(const Player* player = nullptr) const;
    int GetBuildTime(const Player* player = nullptr) const;
    ItemList GetBuildReward(const Player* player = nullptr) const;
    EntityData* GetParent(const Player* player = nullptr) const;
    int GetParentsRequired(const Player* player = nullptr) const;
    // One has its construction site.
    bool IsParentInWork(const Player* player = nullptr) const;
    // There are some, though another may be required.
    bool HasAnyParent(const Player* player = nullptr) const;
    // The price with one entity fewer on the map.
    Item SellPrice(const Player* player = nullptr) const;
    // The limit; 0 once the final one is reached.
    int GetMaximum(const Player* player = nullptr) const;

private:
    bool HasParents(const Player* player) const;

    SoundId soundOnPurchase;
    std::vector<Owned<EntityBuildData>> shopPacks;
};
