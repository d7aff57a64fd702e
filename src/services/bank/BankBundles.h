#pragma once

#include "engine/scene/Component.h"
#include "services/bank/VirtualGood.h"

enum class ProductType { Consumable, NonConsumable, Subscription };

// The bank's catalogue; empty while the scene has none.
class BankBundles : public Component {
    OBJECT(BankBundles, Component)
public:
    // Subscribers may change what kind of product the store sells a good as.
    static inline Event<VirtualGood&, ProductType&> CheckProductType;

    // In the order of display.
    static std::span<const Owned<VirtualGood>> list();
    // The first that fits, or none.
    static VirtualGood* getByTag(std::string_view tag);
    static VirtualGood* getBySKU(std::string_view sku);

    // What the store is told to sell: each good's product id and kind.
    static std::vector<std::pair<std::string, ProductType>> AssetsList();

    // The product ids of all that was bought on this device, by whichever profile: the oldest first, blanks between.
    static std::string Buyed();
    static void AddBuy(std::string_view sku);
    static int BuyCount();
    // Of their authored prices, each rounded. What has left the catalogue adds nothing.
    static int BuySum();

    void OnWake() override;

private:
    static inline Ref<BankBundles> instance;

    std::vector<Owned<VirtualGood>> savedList;
};
