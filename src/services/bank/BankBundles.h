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

    // The answer to a request for the bank when there is nothing to buy.
    static void ShowUnavailable();

    void OnWake() override { instance = this; }

private:
    static inline Ref<BankBundles> instance;

    std::vector<Owned<VirtualGood>> savedList;
};
