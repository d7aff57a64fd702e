#pragma once

#include "engine/object/Event.h"
#include "state/items/ItemDynamic.h"

namespace Engine {
class SceneObject;
}
class QuestData;

// A bundle that the bank sells for real money.
class VirtualGood : public Object {
    OBJECT(VirtualGood, Object)
public:
    // One line of a bundle, for the local player. Its formula knows "C", what he holds of the kind, and "L", his level.
    struct Content {
        RECORD(Content)
        ItemDynamic Item;
        std::vector<Ref<QuestData>> QuestsRequired;

        int Id() const;
        double GetAmount() const;
        ::Item GetItem() const { return {Item.Data(), GetAmount()}; }
        bool IsAvailable() const;
    };

    // Its goods have been granted. The purchase is recorded only afterwards: at his first, the player isn't paying yet.
    static inline Event<VirtualGood&> OnGlobalPurchased;

    std::string Tag;  // its name in the catalogue
    bool CanPurchase = true;
    int MaxItems = 4;
    std::vector<Content> BundleContent;
    std::string Page;                 // of the bank; none for one that is sold elsewhere
    Ref<SceneObject> Image, Sticker;  // templates

    // Its product id in the store.
    std::string ShopTag() const;

    // The authored price, by which purchases in all currencies are compared.
    float DefaultPrice() const { return price; }
    // These three are the store's, once it has answered.
    float Price() const { return priceLoaded >= 0 ? priceLoaded : price; }
    std::string PriceText() const;
    std::string Currency() const { return currency.empty() ? "$" : currency; }
    void SetPrice(float value) { priceLoaded = value; }
    void SetPriceText(std::string value) { priceText = std::move(value); }
    void SetCurrency(std::string value) { currency = std::move(value); }

    // Of the first line. Like Contains, it doesn't ask whether the line is available.
    double Amount() const { return BundleContent.empty() ? 0 : BundleContent[0].GetAmount(); }
    bool Contains(int itemId) const;
    // What buying it now would bring.
    ItemList GetItems() const;

    // Grants what has been paid for. To buy, see IAPWrapper::Purchase.
    static void Purchase(std::string_view sku);
    // To all listeners, whichever fails: boosters are among them.
    void TellOfPurchase();

private:
    float price = 0;

    float priceLoaded = -1;
    std::string priceText, currency;
};
