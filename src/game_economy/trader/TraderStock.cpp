/*
 * Fills the trader's stock and sells it to the player. GenerateItems takes orders from the
 * generator and turns the first task of each into an offer with its own price factor. Buy checks
 * an offer, takes the price and hands over the goods, or leaves the price to Payment and comes
 * back with forced set. Restocking goes by hours of the day, compared with the time kept in
 * restocked.
 */
#include "core/time/Clocks.h"
#include "economy/pricing/Payment.h"
#include "engine/system/Log.h"
#include "game_economy/trader/EntityTrader.h"
#include "online/social/SocialManager.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"

static double BasicPriceOf(const Item& item) { return item.Data() ? item.Data()->BasicPrice : 0; }

// The factor is drawn once and kept with the offer, so the price shown is also the price paid.
void EntityTrader::ItemFlagged::Init(const EntityTrader& owner) const {
    (*this)->PriceKoef = owner.buyKoef.GetRandom();
}

Item EntityTrader::ItemFlagged::PriceItem() const {
    double value = std::nearbyint(Count() * BasicPriceOf(*this) * (*this)->PriceKoef);
    // No piece costs less than a coin: 8 pieces at a base price of 0.5 and a factor of 1.2 come to
    // 5 after rounding, and are raised to 8.
    return {Item::Coin(), std::max({1.0, Count(), value})};
}

TaskData* EntityTrader::Generator() const { return TaskDatabase::Instance()[StockGenerator]; }

int EntityTrader::BuyItems() const {
    return buyItems.EvaluateToInt({{"L", GetPlayer()->Level()}, {"F", SocialManager::friends.size()}}) +
           buyPaidSlotCount;
}

// The other orders come from the player's book, which also hands out premade ones, and are closed at once.
void EntityTrader::GenerateItems(bool clearExisting) {
    // A top-up leaves restocked alone, so buying a place doesn't put off the next restock.
    if (clearExisting) {
        items.clear();
        restocked = Clocks::DateTimeNow();
    }
    const int wanted = BuyItems();
    TaskData* generator = Generator();
    Tasks& book = *Tasks::Get(GetPlayer());

    auto first = [&] {
        SharedOrder order = generator ? generator->Generate(itemRequested) : nullptr;
        // It was paid for: a new place in an old stock doesn't end it.
        if (order) return itemRequested = nullptr, order;
        Log::Error("Failed to generate request for item: " + (itemRequested ? itemRequested->Name() : "none"), this);
        // What can't be had at the moment must not leave the stalls empty.
        return generator && itemRequested ? generator->Generate() : nullptr;
    };
    auto next = [&] {
        SharedOrder order = book.AddQuest(generator);
        if (order) book.QuestComplete(order);
        return order;
    };
    // Stops early when no order can be had, so the stock may be smaller than wanted. Only an empty
    // list calls first, which is why a request waits for a fresh stock.
    while (int(items.size()) < wanted) {
        SharedOrder order = items.empty() ? first() : next();
        if (!order || order->Tasks.empty()) break;
        const Item& asked = order->Tasks.front();
        ItemFlagged offer(asked.Id(), asked.Count());
        offer.Init(*this);
        items.push_back(offer);
    }
}

bool EntityTrader::IsRestockDue() const {
    const DateTime now = Clocks::DateTimeNow();
    return IsRepaired() && std::ranges::any_of(RestockHours, [&](int hour) {
               // Restocked at 9, the trader is due once the mark of 16 has passed; a restock at 17
               // is later than that mark and ends it.
               return GetPlayer()->IsTimeReachedNow(hour) && Clocks::LastMark(now, hour) > restocked;
           });
}

void EntityTrader::RestockIfDue() {
    if (IsRestockDue()) GenerateItems(true);
}

// The first check to fail gives the answer, so lack of space is reported before lack of money.
EntityTrader::Result EntityTrader::CanBuy(const ItemFlagged& item) const {
    const PlayerItems& storages = *PlayerItems::Current();
    if (std::ranges::none_of(items, [&](const Item& offered) { return offered.IsSameStack(item); }))
        return Result::NotInTheList;
    if (!storages.CanAddItem(item.Id(), item.Count(), ProcessMethod::Reject)) return Result::NotEnoughSpace;
    return storages.CanRemoveItem(GetBuyPrice(item)) ? Result::Success : Result::NotEnoughMoney;
}

bool EntityTrader::Buy(const ItemFlagged& item, bool forced, SceneObject* origin) {
    PlayerItems& storages = *PlayerItems::Current();
    Item price = GetBuyPrice(item);
    if (!forced) {
        switch (CanBuy(item)) {
        case Result::NotInTheList: return false;
        case Result::NotEnoughSpace: return storages.StorageRequestUpgrade(item), false;
        case Result::NotEnoughMoney:
            // The second call is forced: Payment has dealt with the price by then, so neither the
            // checks nor RemoveItem are run again.
            Payment::Pay(price, {this, [this, item, origin = Ref(origin)] { Buy(item, true, origin); }});
            return false;
        case Result::Success: break;
        }
    }
    if (!origin) origin = ViewGameObject();
    storages.AddItem(item.Id(), item.Count(), origin, ProcessMethod::NoCheck);
    if (!forced) storages.RemoveItem(price, origin);
    // The offer is marked and stays in items. Its row can then show it as sold, and a top-up
    // doesn't fill its place again.
    item->IsBought = true;
    OnBought(item);
    return true;
}

Item EntityTrader::Gems(const Expression& formula, int slotsBought) const {
    return {Item::Gem(), double(formula.EvaluateToInt({{"C", slotsBought}}))};
}

Item EntityTrader::BuySlotPrice() const { return Gems(buyPaidSlotPrice, buyPaidSlotCount); }

void EntityTrader::BuyStockSlot() {
    Payment::Pay(BuySlotPrice(), {this, [this] {
                                      ++buyPaidSlotCount;
                                      // Only adds what is missing: with 4 offers and 5 wanted, one
                                      // is generated.
                                      GenerateItems(false);
                                  }});
}

void EntityTrader::BuySpeedup() {
    Payment::Pay(Item(Item::Gem(), BuySpeedupPrice()), {this, [this] { GenerateItems(true); }});
}
