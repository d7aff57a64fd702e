#pragma once

#include "engine/scene/Component.h"
#include "state/items/DisplayType.h"
#include "state/items/Item.h"

// The one place where the game takes a price from the local player. What he lacks of ordinary items he may make up
// with premium currency; for a currency that he lacks, the bank is asked for and the payment declined.
//
// Either action may be absent, and may run later, when the player has answered. A source is the object from which
// removals are shown.
class Payment {
public:
    using Action = Callback<>;
    struct HelpTarget {
        std::string id;
    };

    // The interface shows what is missing and its price, and runs exactly one of the actions. Without a subscriber
    // such a payment never ends.
    static inline Event<const ItemList& /*missing*/, Action /*onAccept*/, Action /*onDecline*/, const Item& /*price*/>
        OnConfirmationRequested;
    // Here the actions are the caller's own: nothing is paid unless the subscriber does it.
    static inline Event<const ItemList& /*missing*/, Action /*onAccept*/, Action /*onDecline*/, const Item& /*price*/,
                        SceneObject* /*target*/, const std::string& /*helpTargetId*/>
        OnHelpRequested;
    static inline Event<int /*currencyId*/> OnBankWindowRequested;

    // Without the dialog a shortage is bought unasked.
    static void Pay(const ItemList& items, Action onAccept, Action onDecline = {}, SceneObject* source = nullptr,
                    bool showBuyDialog = true, DisplayType display = DisplayType::Normal);
    static void Pay(const Item& item, Action onAccept, Action onDecline = {}, SceneObject* source = nullptr,
                    bool showBuyDialog = true);
    // A shortage goes to OnHelpRequested.
    static void Pay(const ItemList& items, Action onAccept, Action onDecline, SceneObject* source,
                    const HelpTarget& help);
    // Takes the price of the shortage, and as much of the items as the player has.
    static void TryPay(const ItemList& items, const Item& price, Action onAccept, Action onDecline,
                       SceneObject* source);

    // Only buys what is missing into the storages, any currency but the premium one too; the caller then removes the
    // items itself.
    static void PurchaseShortage(const ItemList& items, Action onAccept, Action onDecline = {},
                                 SceneObject* source = nullptr, bool showBuyDialog = true);
    static void PurchaseShortage(const Item& item, Action onAccept, Action onDecline = {},
                                 SceneObject* source = nullptr, bool showBuyDialog = true);
    static void TryPurchaseShortage(const ItemList& shortage, const Item& price, Action onAccept, Action onDecline,
                                    SceneObject* source);

    static void ShowBuyDialog(const ItemList& missing, Action onAccept, Action onDecline, const Item& price);
    static void ShowBuyDialog(const ItemList& missing, Action onAccept, Action onDecline, const Item& price,
                              SceneObject* target, const HelpTarget& help);
    static void ShowBank(int currencyId) { OnBankWindowRequested(currencyId); }

    // For half a second after a shortage was bought: what it brought is not to be announced as a gain.
    static bool DidPaid() { return didPaid.IsRunning(); }
    static void SetDidPaid(bool value);

private:
    static inline RoutineHandle didPaid;
};
