#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "services/bank/PurchaseData.h"

class Player;

// The way to a store; the scene carries that of its platform. What was paid for waits here until the local player is
// loaded and at home, and the store is told only when a save holds it: until then it would deliver it again.
class IAPWrapper : public Component {
    OBJECT(IAPWrapper, Component)
public:
    // The store has answered with its products. OnLoaded forgets its subscribers each time.
    static inline Event<> OnLoaded, OnEveryLoad;

    // The last that has started.
    static IAPWrapper* Instance() { return instance; }
    // False while the store is being asked, which it is anew at every resume.
    static bool IsLoaded() { return isLoaded; }
    static void SetLoaded(bool value) { isLoaded = value; }

    // By a good's ShopTag. There is no answer but VirtualGood::OnGlobalPurchased.
    static void Purchase(std::string_view sku);
    // One waits to be granted, and no other is sold before: of a booster it might bring nothing, and an offer has its
    // price for a single purchase. Gems and coins just come twice.
    static bool WaitsAlone(std::string_view sku);

    virtual void Buy(std::string_view sku) = 0;
    virtual void ReInitWrapper(Callback<> onLoaded) = 0;

    void OnStart() override;
    void OnFrame() override { GrantWaiting(); }

protected:
    struct Delivery {
        std::string sku;
        std::string key;                     // by which the store knows it; never logged
        std::optional<PurchaseData> record;  // for the player's list, where the store tells enough for one
        Callback<> confirm;
    };
    void Receive(Delivery delivery);

private:
    bool IsHeld(const Delivery& delivery) const;
    void GrantWaiting();
    // Whether the profile was stored with it.
    bool Grant(const Delivery& delivery);
    void GiveWhatIsMissing(const Delivery& delivery);
    void OnPlayerSaved();
    void OnBeforePlayerLoad(Player& player, bool first);

    static inline Ref<IAPWrapper> instance;
    static inline bool isLoaded = false;

    std::vector<Delivery> waiting;
    std::vector<Delivery> unsaved;  // granted, but not saved: a lesson forbids it, or the disk is full
    // Saved with the goods: the latest deliveries, by a digest of their keys, and whether each has been announced.
    JsonObject given;
};
