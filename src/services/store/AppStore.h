#pragma once

#include "engine/object/Type.h"

enum class ProductType;

enum class TargetStore {
    NotSpecified,
    GooglePlay,
    GooglePlayAIDL,
    AmazonAppStore,
    SamsungApps,
    UDP,
    MacAppStore,
    AppleAppStore,
    WinRT,
    FacebookStore,
    fake
};

// The port to the platform's store. A store keeps what was paid for until the game confirms it, and delivers it again
// after each initialisation. It answers on the main thread.
class AppStore : public Object {
    OBJECT(AppStore, Object)
public:
    struct Listing {
        std::string id;
        ProductType type;
        std::string storeName, idInStore;
    };
    struct Product {
        std::string id, title, description;
        float price = 0;
        std::string priceText, currency;
        bool isAvailable = true;
    };
    struct Purchase {
        Product product;
        std::string transactionId;
        std::string receipt;  // never logged
    };
    enum class Failure { ServiceUnavailable, NoProducts, UnknownApplication };

    class Listener {
    public:
        virtual void OnInitialized(std::vector<Product> products) = 0;
        virtual void OnInitializeFailed(Failure reason) = 0;
        virtual void OnPaid(const Purchase& purchase) = 0;
        // Somebody else has to agree first; OnPaid follows if he does.
        virtual void OnPurchaseDeferred(const Product& product) = 0;

    protected:
        ~Listener() = default;
    };

    // A build for one of these stores sets it at start-up, before anybody asks for the platform.
    static inline TargetStore Target = TargetStore::NotSpecified;

    virtual void Initialize(std::vector<Listing> listings, Ref<Listener> listener) = 0;
    // The store asks the player. When he declines, the game hears nothing.
    virtual void Buy(const Product& product) = 0;
    virtual void Confirm(const Purchase& purchase) = 0;
};
