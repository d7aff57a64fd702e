#pragma once

#include "economy/shop/CanBuyInfo.h"
#include "windows/shop/ShopItem.h"

class ComponentShopData;
class EntityBuildData;

// A row of the shop's list: a kind, and the terms on which the local player could buy it when the list was made.
struct ShopItem::Info {
    // The kind has shop packs.
    Info(EntityData& kind, bool pump);
    // Whichever of the two forms a row holds.
    static Info* Of(const RowData& row);

    Ref<EntityData> Data;
    Ref<ComponentShopData> ShopData;
    Ref<EntityBuildData> Pack;  // none while no pack applies
    CanBuyInfo Buyable;
    float Priority;  // low ones come first
    bool Pump;       // it draws attention to itself when it is first shown
};

// The same with all that a view shows, worked out when the row first comes into sight.
struct ShopItem::ShopItemInfo : Info {
    explicit ShopItemInfo(const Info& row);

    // Why the parents that the player has don't do. Empty when he has none.
    static std::string StateOfParents(const ComponentShopData& shop, const std::string& name);
    // The level that the player lacks for one more; 0 when that is not what stands in the way.
    int LevelNeeded() const;
    // Below the kind's name, where the row isn't there to show it.
    std::string Refusal() const;

    Ref<EntityBuildData> FinalPack, ClosestPack;
    std::string Name, PriceText;
    std::string CountText;  // empty for none
    bool IsNew;
    Modes Mode = Modes::Ready;
    std::string Description;  // why it can't be bought

private:
    void ExplainRefusal();
    void ExplainLevel();
    std::string ParentName() const;

    int owned;
};
