/*
 * Runs the selling side of the trader: goods are loaded into slots, sold against a timer and
 * turned into coins. The Time of a slot's goods tells its state: zero means loaded but still owned
 * by the player, a later time means being sold, and a time that has passed means that coins wait.
 * Sell takes the goods from the player and stamps that time, one of two routines watches it, and
 * GetReward pays and empties the slot. SellAsPack decides whether the slots are sent off together
 * or each sells as soon as it is filled.
 */
#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/system/Math.h"
#include "game_economy/trader/EntityTrader.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "town/vehicles/Vehicle.h"

using ItemTimed = EntityTrader::ItemTimed;

static double ValueOf(const Item& item) { return item.Data() ? item.Data()->BasicPrice * item.Count() : 0; }
static bool IsLoaded(const ItemTimed& goods) { return goods && !goods.TimerStarted(); }
static bool IsBeingSold(const ItemTimed& goods) { return goods.TimerStarted() && !goods.TimerReached(); }

// The result holds copies of the slots' handles. Sell stamps the end time through them, so a copy
// must go on sharing its data with the slot.
static EntityTrader::SellingSlots Chosen(const EntityTrader::SellingSlots& slots, bool (*isChosen)(const ItemTimed&)) {
    EntityTrader::SellingSlots chosen;
    std::ranges::copy_if(slots, std::back_inserter(chosen), isChosen);
    return chosen;
}

bool ItemTimed::TimerStarted() const { return *this && (*this)->Time > 0; }
bool ItemTimed::TimerReached() const { return TimerStarted() && Clocks::Time() >= (*this)->Time; }

// Slots

int EntityTrader::MaxSellItems() const {
    // A negative result would turn into a huge size in RefreshSellingSlots, so it stops at zero. A
    // formula that gives 3 and 2 paid slots make 5.
    return std::max(0, maxSellItems.EvaluateToInt({{"L", GetPlayer()->Level()}}) + sellPaidSlotCount);
}

void EntityTrader::RefreshSellingSlots() { itemsSelling.resize(size_t(MaxSellItems())); }

// An index outside the slots gives an empty item, so callers may ask for a slot that has gone in
// the meantime.
ItemTimed EntityTrader::SellingGetItem(int slot) const {
    return slot >= 0 && slot < int(itemsSelling.size()) ? itemsSelling[size_t(slot)] : ItemTimed();
}

int EntityTrader::SellingGetSlot(const Item& item) const {
    auto found =
        std::ranges::find_if(itemsSelling, [&](const Item& goods) { return goods && goods.IsSameStack(item); });
    return found == itemsSelling.end() ? -1 : int(found - itemsSelling.begin());
}

// Ignores a wrong index, goods the player can't give and a place whose sale has started, because
// those goods have already been taken. A null item or a count of zero empties the place. Outside
// pack mode the sale follows at once.
void EntityTrader::SellingLoad(int slot, const Item& item) {
    if (slot < 0 || slot >= int(itemsSelling.size()) || !CanSell(item)) return;
    ItemTimed& place = itemsSelling[size_t(slot)];
    if (place.TimerStarted()) return;
    place = item && item.Count() > 0 ? ItemTimed(item.Id(), item.Count()) : ItemTimed();
    if (place && !SellAsPack) Sell(false);
}

// Loaded goods still lie in the player's storage and may have been used since. With 10 loaded and
// 4 held the slot drops to 4; with none held it is emptied.
void EntityTrader::SellingAdjust(int slot) {
    const ItemTimed goods = SellingGetItem(slot);
    if (!IsLoaded(goods)) return;
    const double held = PlayerItems::Current()->ItemCount(goods.Id());
    if (held <= 0) SellingLoad(slot, nullptr);
    else if (held < goods.Count()) goods.SetCount(held);
}

// These are the goods that wait to be sent; those already on sale are in the next list.
EntityTrader::SellingSlots EntityTrader::GetItemsSelling() const { return Chosen(itemsSelling, IsLoaded); }
EntityTrader::SellingSlots EntityTrader::GetItemsBeeingSold() const { return Chosen(itemsSelling, IsBeingSold); }
bool EntityTrader::IsPendingReward() const { return std::ranges::any_of(itemsSelling, &ItemTimed::TimerReached); }

int EntityTrader::GetMaxSellCount(const ItemData* kind) const {
    constexpr IntPair none{-1, -1};
    const IntPair range = kind ? MaxSellCount.GetByItem(kind, none) : none;
    if (range == none) return 0;
    const PlayerItems& storages = *PlayerItems::Current();
    const double held = storages.ItemCount(kind->id);
    // A storage that is over its capacity may be sold off whole: with room for 50 and 80 held the
    // answer is 80, whatever the range says.
    if (storages.GetStorage(kind->id).MaxCapacity() < held) return TruncateTo(held);
    return VIP::BoosterIsUnlocked(BoosterType::Subscribtion) ? range.Right : range.Left;
}

Item EntityTrader::SellSlotPrice() const { return Gems(sellPaidSlotPrice, sellPaidSlotCount); }

void EntityTrader::BuySellSlot() {
    Payment::Pay(SellSlotPrice(), {this, [this] {
                                       ++sellPaidSlotCount;
                                       // Without this the new place would have no element behind
                                       // it, and SellingLoad would refuse its index.
                                       RefreshSellingSlots();
                                   }});
}

// The sale

bool EntityTrader::CanSell(const Item& item) const { return !item || PlayerItems::Current()->CanRemoveItem(item); }

bool EntityTrader::CanSell() const {
    ItemList together;
    // Stacks of one kind are added up first. Two slots of 6 each pass alone when 10 are held, but
    // together they need 12 and fail.
    for (const ItemTimed& goods : GetItemsSelling()) PlayerItems::AddItemsToListWithoutDuplicates(goods, together);
    return !together.empty() && PlayerItems::Current()->CanRemoveItems(together);
}

bool EntityTrader::Sell(bool forced) {
    SellingSlots loaded = GetItemsSelling();
    if (loaded.empty()) return false;
    // A shortage is offered for purchase. Once it is bought the sale is tried again, and if the
    // player declines, the loaded slots are emptied. Either way this call returns false, since
    // nothing has been sold yet.
    if (!forced && !CanSell()) {
        auto empty = [this] {
            for (ItemTimed& goods : itemsSelling)
                if (IsLoaded(goods)) goods = nullptr;
            OnItemUpdate();
        };
        Payment::PurchaseShortage(ItemList(loaded.begin(), loaded.end()), {this, [this] { Sell(false); }},
                                  {this, empty}, ViewGameObject());
        return false;
    }
    // Also when it is forced, nothing is sold that can't be taken.
    std::erase_if(loaded,
                  [this](const Item& goods) { return !PlayerItems::Current()->RemoveItem(goods, ViewGameObject()); });
    if (loaded.empty()) return false;

    // In multi mode what comes later ends with the first, also when that is over and its coins wait.
    const auto earlier = std::ranges::find_if(itemsSelling, &ItemTimed::TimerStarted);
    const bool isFirst = SellAsPack || earlier == itemsSelling.end();
    if (isFirst) nextAvailableDuration = GetWaitTime(itemsSelling);
    // In multi mode a first sale at 1000 with a wait of 600 ends at 1600, and goods added at 1300
    // get 1600 too.
    const int64_t end = isFirst ? Clocks::Time() + nextAvailableDuration : (*earlier)->Time;
    for (const ItemTimed& goods : loaded) goods->Time = end;
    // Must come before StartTimer, which in pack mode starts nothing unless nextAvailable lies
    // ahead.
    RefreshAvailableTime();

    isVehicleOut = true;
    if (targetObject) targetObject->Send();
    OnSend();
    StartTimer();
    return true;
}

// Takes the longest wait among the slots. It starts from zero, so with no sale left nextAvailable
// becomes the present and not a time in the past.
void EntityTrader::RefreshAvailableTime() {
    int64_t left = 0;
    for (const ItemTimed& goods : itemsSelling)
        if (goods.TimerStarted()) left = std::max(left, goods->Time - Clocks::Time());
    nextAvailable = DateTime::FromTime(Clocks::Time() + left);
}

int64_t EntityTrader::SaleEnd() const { return Clocks::ToTime(nextAvailable); }
bool EntityTrader::IsSaleRunning() const { return SaleEnd() > Clocks::Time(); }

int EntityTrader::GetWaitTime(const Expression& formula, const SellingSlots& goods) const {
    double value = 0;
    // Each stack counts for at least its number of pieces: 20 pieces at a base price of 0.5 are
    // worth 10 but count as 20.
    for (const ItemTimed& item : goods) value += std::max(ValueOf(item), item.Count());
    return std::max(0, formula.EvaluateToInt({{"p", value}, {"l", GetPlayer()->Level()}}));
}

void EntityTrader::StartTimer() {
    // One routine serves all the slots. TimerMulti reads them anew on each pass, so goods added
    // during a sale need no second one.
    if (routine.IsRunning()) return;
    if (!SellAsPack) StartRoutine(routine, TimerMulti());
    else if (IsSaleRunning()) StartRoutine(routine, TimerPack());
}

Routine EntityTrader::TimerPack() {
    while (IsSaleRunning()) co_await Seconds(1);
    EndSale();
}

Routine EntityTrader::TimerMulti() {
    // Starting from now keeps quiet about sales that had ended before the routine began.
    int64_t previous = Clocks::Time();
    for (bool isRunning = true; isRunning;) {
        isRunning = false;
        for (size_t i = itemsSelling.size(); i-- > 0;) {
            // A listener may change the slots.
            const ItemTimed goods = SellingGetItem(int(i));
            if (!goods) continue;
            // Goods are reported on the pass in which their end is crossed. With an end of 100, a
            // last pass at 99 and this one at 100 they are reported; on the next pass 100 is no
            // longer less than 100.
            if (Clocks::Time() < goods->Time) isRunning = true;
            else if (previous < goods->Time) OnRewardReady(goods);
        }
        previous = Clocks::Time();
        co_await Seconds(1);
    }
    EndSale();
}

void EntityTrader::BoundWaits() {
    nextSearchTime = Clocks::Bounded(nextSearchTime, SearchTimeout);
    // A restock time in the future would keep IsRestockDue false until the clock had caught up
    // with it.
    restocked = std::min(restocked, Clocks::DateTimeNow());
    for (const ItemTimed& goods : itemsSelling)
        if (goods) goods->Time = Clocks::Bounded(goods->Time, nextAvailableDuration);
    RefreshAvailableTime();
}

// A vehicle that is home already has no return to report.
void EntityTrader::EndSale() {
    // Cleared before the listeners are told, because StartTimer does nothing while a routine is
    // running and a listener may begin a new sale.
    routine = {};
    if (IsAvailable()) OnAvailable();
    else targetObject->Summon();
    OnItemUpdate();
}

// Coins

Item EntityTrader::GetSellPrice(const Item& item) const {
    // Pays at least one coin for each piece. Three pieces at a base price of 7 and a sellKoef of
    // 0.5 give 10.5, rounded to 10; ten pieces worth 4 in all still give 10.
    return {Item::Coin(), std::max(std::nearbyint(ValueOf(item) * sellKoef), item.Count())};
}

bool EntityTrader::GetReward(int slot) {
    const ItemTimed goods = SellingGetItem(slot);
    if (!goods.TimerReached()) return true;
    // The coins go in before the slot is emptied. If they are refused, the goods stay and can be
    // collected later.
    if (!PlayerItems::Current()->AddItem(GetSellPrice(goods), ViewGameObject(), ProcessMethod::Reject)) return false;
    itemsSelling[size_t(slot)] = nullptr;
    OnGotReward(goods);
    return true;
}

bool EntityTrader::GetReward() {
    bool answer = false;
    // The |= doesn't stop at the first success, so each slot gets its turn. A slot with nothing to
    // collect also answers true.
    for (size_t i = 0; i < itemsSelling.size(); ++i) answer |= GetReward(int(i));
    return answer;
}

// Speeding up

double EntityTrader::SellSpeedUpPrice() const {
    // A set price of 1 or more is charged for each slot still being sold, so 2 gems and 3 slots
    // make 6. Below 1 the price follows the time left.
    if (sellSpeedUpPrice >= 1)
        return double(sellSpeedUpPrice) * double(std::ranges::count_if(itemsSelling, IsBeingSold));
    return GamePricing::SpeedUpPrice(TruncateTo(double(SaleEnd() - Clocks::Time())));
}

void EntityTrader::SellSpeedup(bool forceInstant) {
    if (!IsSaleRunning()) return;
    auto hurry = [this, forceInstant] {
        for (const ItemTimed& goods : itemsSelling)
            if (goods.TimerStarted())
                goods->Time = Clocks::Time() + (forceInstant ? 0 : GetWaitTime(SpeedupWaitTime, {goods}));
        OnItemUpdate();
        RefreshAvailableTime();
    };
    Payment::Pay(Item(Item::Gem(), SellSpeedUpPrice()), {this, hurry});
}

Item EntityTrader::SellPromotePrice(const ItemTimed& item) const {
    double share = std::nearbyint(sellPromotePercentage * GetSellPrice(item).Count());
    // The first promotion is free while promoteTimes is 0; after that a share that rounds to zero
    // still costs one coin.
    return {Item::Coin(), promoteTimes == 0 ? 0 : std::max(1.0, share)};
}
