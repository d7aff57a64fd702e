/*
 * Handles what the player pays the trader to do: a contract for some hours, searches for a chosen
 * kind while it runs, and a request for the next stock. Contracts, found goods and new requests
 * take effect in the callback given to Payment::Pay, so a caller can't count on them right after
 * the call. A requested kind is kept in itemRequested.
 */
#include "core/time/Clocks.h"
#include "economy/pricing/Payment.h"
#include "engine/system/Math.h"
#include "engine/system/Random.h"
#include "game_economy/trader/EntityTrader.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

// Searching

bool EntityTrader::IsHired() const { return contractEndTime > Clocks::Time(); }

void EntityTrader::Hire(const HirePrice& contract) {
    constexpr int64_t secondsPerHour = 3600;
    auto sign = [this, hours = contract.Hours] {
        // A running contract is extended, an ended one starts from now. At 1400, two hours added
        // to an end of 5000 give 12200, and added to an end already past they give 8600.
        contractEndTime = std::max(contractEndTime, Clocks::Time()) + hours * secondsPerHour;
        OnHired();
    };
    Payment::Pay(contract.Price.AsItem(), {this, sign});
}

bool EntityTrader::IsSearchAvailable() const { return nextSearchTime <= 0 || nextSearchTime < Clocks::Time(); }

std::vector<EntityTrader::ItemFlagged> EntityTrader::Search(const ItemData* kind) {
    if (!kind || !IsHired() || !IsSearchAvailable()) return {};
    foundItems.assign(searchItemCount.size(), {});
    for (size_t i = searchItemCount.size(); i-- > 0;) {
        const IntPair range = searchItemCount[i];
        const int base = Random::Range(range.Left, range.Right + 1);
        const float koef = float(searchItemCountKoef.Evaluate({{"P", kind->BasicPrice}}));
        // The count is scaled by a factor taken from the kind's base price: 6 drawn at 0.75 gives
        // 4.5, which rounds to 4.
        foundItems[i] = ItemFlagged(kind, std::nearbyint(float(base) * koef));
        foundItems[i]->PriceKoef = foundItemPrices.GetRandom();
    }
    nextSearchTime = Clocks::Time() + SearchTimeout;
    return foundItems;
}

void EntityTrader::BuyHired(const ItemFlagged& offer) {
    if (!PlayerItems::Current()->EnsureRoom({offer})) return;
    // The offer is captured by value because it may be one of foundItems, which are cleared here.
    // One purchase thus uses up the whole search.
    auto deliver = [this, offer] {
        PlayerItems::Current()->AddItem(offer, ViewGameObject(), ProcessMethod::NoCheck);
        foundItems.clear();
    };
    Payment::Pay(offer.PriceItem(), {this, deliver});
}

// Requests

ItemData* EntityTrader::ItemRequested() const { return itemRequested; }
void EntityTrader::SetItemRequested(const ItemData* kind) { itemRequested = kind; }

Item EntityTrader::GetRequestPrice() const {
    if (itemRequested || RequestPrices.empty()) return {};
    // Past the end of the list the last price stays: with three prices and five requests made, the
    // index is 2.
    return RequestPrices[std::min(size_t(requestsMade), RequestPrices.size() - 1)];
}

bool EntityTrader::Request(const ItemData* kind) {
    if (itemRequested) {
        itemRequested = kind;
        return true;
    }
    const Item price = GetRequestPrice();
    if (!price) return false;
    // Asked before Pay, which may change what the player holds.
    const bool isAffordable = PlayerItems::Current()->CanRemoveItem(price);
    auto note = [this, kind = Ref(kind)] {
        ++requestsMade;
        itemRequested = kind;
    };
    Payment::Pay(price, {this, note});
    return isAffordable;
}
