/*
 * Charges the current player for items and answers through an accept or a decline action. Pay
 * first asks PayOrFindShortage, which either ends the payment itself or returns what is missing.
 * Offer then prices that shortage in gems and settles it, at once or once the dialog is confirmed.
 * Settling means PayWithPrice, which takes gems and the items at hand, or TryPurchaseShortage,
 * which takes gems and adds the missing items. Both go through TakePrice, so a lack of gems ends
 * in the bank request and a decline.
 */
#include "economy/pricing/Payment.h"

#include "economy/pricing/GamePricing.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

namespace {

using Action = Payment::Action;

PlayerItems& Storages() { return *PlayerItems::Current(); }
Item PriceOf(const ItemList& shortage) { return Item(Item::GemID(), GamePricing::ItemPrice(shortage)); }
// An item without data counts as no currency, so it stays an ordinary shortage.
bool IsCurrency(const Item& item) { return item.Data() && item.Data()->Settings().IsCurrency; }

void SendToBank(int currencyId, const Action& onDecline) {
    Payment::ShowBank(currencyId);
    onDecline();
}

// Ends the payment when nothing is missing, or a currency is. Otherwise gives the shortage that is left to settle.
ItemList PayOrFindShortage(const ItemList& items, const Action& onAccept, const Action& onDecline, SceneObject* source,
                           DisplayType display) {
    // An empty result tells the caller that one of the actions has already been called and that it
    // must stop. The removal comes before onAccept, so the action sees the storages already
    // reduced.
    ItemList shortage = Storages().NotEnought(items);
    if (shortage.empty()) {
        Storages().RemoveItems(items, source, display);
        onAccept();
        return {};
    }
    // Searched from the back, so with several currencies missing the last one in the list decides
    // which bank is asked for.
    auto currency = std::find_if(shortage.rbegin(), shortage.rend(), IsCurrency);
    if (currency == shortage.rend()) return shortage;
    SendToBank(currency->Id(), onDecline);
    return {};
}

// What is reserved must be left over afterwards.
bool TakePrice(const Item& price, double reserved, const Action& onDecline, SceneObject* source) {
    // With a price of 30 and 20 reserved, 50 gems must be there, yet only 30 are removed here. The
    // reserved 20 are left for the caller's own removal.
    if (!Storages().CanRemoveItem(Item::GemID(), price.Count() + reserved)) {
        SendToBank(Item::GemID(), onDecline);
        return false;
    }
    // Marked before the removal, so that whatever reacts to it can already ask DidPaid().
    Payment::SetDidPaid(true);
    Storages().RemoveItem(price, source);
    return true;
}

// What the player has of the items; the price pays for the rest.
void PayWithPrice(const ItemList& items, const Item& price, const Action& onAccept, const Action& onDecline,
                  SceneObject* source, DisplayType display) {
    // Premium currency among the items is owed in full, on top of the price.
    double gemsAmongItems = 0;
    // Gems may be listed more than once, so the entries are summed. Counts of 5, -2 and 10 reserve
    // 15, as a negative count must not lower what is owed.
    for (const Item& item : items)
        if (item.Id() == Item::GemID()) gemsAmongItems += std::max(item.Count(), 0.0);
    if (!TakePrice(price, gemsAmongItems, onDecline, source)) return;

    // With 10 needed and 4 held, 4 are removed and the price stands for the other 6. The held
    // count is read anew for each entry, so two entries of 3 for the same item take 3 and then 1.
    for (const Item& item : items)
        Storages().RemoveItem(item.Id(), std::min(item.Count(), Storages().ItemCount(item.Id())), source, display);
    onAccept();
}

using Settlement = std::function<void(const ItemList&, const Item&, const Action&, const Action&, SceneObject*)>;

// Settles at once, or when the player has agreed. If by then whoever was to deliver is gone, he is not charged.
void Offer(const ItemList& shortage, const Settlement& settle, ItemList items, const Action& onAccept,
           const Action& onDecline, Ref<SceneObject> source, bool showBuyDialog) {
    Item price = PriceOf(shortage);
    // The dialog may answer long after this call has returned, so the closure holds its own items,
    // price and source reference. The flag delivers remembers whether there was an accept action
    // at the start: a payment that never had one is still settled, while one whose action has
    // become empty since is declined.
    Action confirm([=, items = std::move(items), price = price.Clone(), delivers = bool(onAccept)] {
        if (delivers && !onAccept) onDecline();
        else settle(items, price, onAccept, onDecline, source);
    });
    if (showBuyDialog) Payment::ShowBuyDialog(shortage, confirm, onDecline, price);
    else confirm();
}

// Does nothing but wait. That it is still running is itself the state which DidPaid() reports.
Routine Last(double seconds) { co_await Seconds(seconds); }

}

void Payment::Pay(const ItemList& items, Action onAccept, Action onDecline, SceneObject* source, bool showBuyDialog,
                  DisplayType display) {
    ItemList shortage = PayOrFindShortage(items, onAccept, onDecline, source, display);
    if (shortage.empty()) return;
    // A Settlement has no parameter for the display, so it is bound in here.
    auto settle = [display](const ItemList& owed, const Item& price, const Action& accept, const Action& decline,
                            SceneObject* target) { PayWithPrice(owed, price, accept, decline, target, display); };
    // Hands on the full list, not just the shortage, because PayWithPrice also removes the part
    // that the player has.
    Offer(shortage, settle, Item::Clones(items), onAccept, onDecline, source, showBuyDialog);
}

void Payment::Pay(const Item& item, Action onAccept, Action onDecline, SceneObject* source, bool showBuyDialog) {
    Pay(ItemList{item}, std::move(onAccept), std::move(onDecline), source, showBuyDialog);
}

void Payment::Pay(const ItemList& items, Action onAccept, Action onDecline, SceneObject* source,
                  const HelpTarget& help) {
    ItemList shortage = PayOrFindShortage(items, onAccept, onDecline, source, DisplayType::Normal);
    if (!shortage.empty()) ShowBuyDialog(shortage, onAccept, onDecline, PriceOf(shortage), source, help);
}

// The price is taken as given and not compared with what is missing, so it must have been worked
// out for these same items.
void Payment::TryPay(const ItemList& items, const Item& price, Action onAccept, Action onDecline, SceneObject* source) {
    PayWithPrice(items, price, onAccept, onDecline, source, DisplayType::Normal);
}

void Payment::PurchaseShortage(const ItemList& items, Action onAccept, Action onDecline, SceneObject* source,
                               bool showBuyDialog) {
    ItemList shortage = Storages().NotEnought(items);
    // Nothing is removed when all is there; accepting only means that the items are held. With 100
    // needed and 40 held, the missing 60 are bought, and the caller then finds the full 100.
    if (shortage.empty()) onAccept();
    // Priced by its worth in coins, much premium currency would cost less than it brings.
    else if (std::ranges::count(shortage, Item::GemID(), &Item::Id) > 0) SendToBank(Item::GemID(), onDecline);
    else Offer(shortage, &TryPurchaseShortage, Item::Clones(shortage), onAccept, onDecline, source, showBuyDialog);
}

void Payment::PurchaseShortage(const Item& item, Action onAccept, Action onDecline, SceneObject* source,
                               bool showBuyDialog) {
    PurchaseShortage(ItemList{item}, std::move(onAccept), std::move(onDecline), source, showBuyDialog);
}

void Payment::TryPurchaseShortage(const ItemList& shortage, const Item& price, Action onAccept, Action onDecline,
                                  SceneObject* source) {
    if (!TakePrice(price, 0, onDecline, source)) return;
    // Added without a check for room because the gems are already gone, and a refusal now would
    // leave the player charged for nothing.
    Storages().AddItems(shortage, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    onAccept();
}

void Payment::ShowBuyDialog(const ItemList& missing, Action onAccept, Action onDecline, const Item& price) {
    OnConfirmationRequested(missing, std::move(onAccept), std::move(onDecline), price);
}

void Payment::ShowBuyDialog(const ItemList& missing, Action onAccept, Action onDecline, const Item& price,
                            SceneObject* target, const HelpTarget& help) {
    OnHelpRequested(missing, std::move(onAccept), std::move(onDecline), price, target, help.id);
}

void Payment::SetDidPaid(bool value) {
    constexpr double quietSeconds = 0.5;
    if (value) Player::Current()->StartRoutine(didPaid, Last(quietSeconds));
    else didPaid.Stop();
}
