#include "game_economy/trader/EntityTrader.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/items/ItemDatabase.h"
#include "state/player/Player.h"
#include "town/vehicles/Vehicle.h"

FIELDS(EntityTrader::HirePrice, Hours, Price)
FIELDS(EntityTrader, StockGenerator, RestockHours, buyItems, buyKoef, RestockPrice, buyPaidSlotPrice, maxSellItems,
       SellAsPack, sellSpeedUpPrice, sellPromotePercentage, sellKoef, sellPaidSlotPrice, WaitTime, SpeedupWaitTime,
       MaxSellCount, HirePrices, SearchTimeout, searchItemCount, searchItemCountKoef, foundItemPrices, RequestPrices,
       RequestGetCount)

bool EntityTrader::IsRepaired() const {
    return repairableData && repairableData->IsRepairable() && repairableData->IsRepaired();
}

bool EntityTrader::IsAvailable() const { return !targetObject || targetObject->Available(); }

void EntityTrader::Init() {
    Base::Init();
    Traders.push_back(this);
    Player::OnLevelUp.Add<&EntityTrader::Refresh>(this);
    Clocks::OnSetBack.AddOnce<&EntityTrader::BoundWaits>(this);
    repairableData = GetData<ComponentRepairableData>();
    if (repairableData && repairableData->IsRepairable())
        ComponentRepairable::OnRepaired.Add<&EntityTrader::OnRepaired>(this);
    if (IsRepaired() && items.empty()) SetUpTrade(true);
}

void EntityTrader::OnDestroy(bool isClearing) {
    std::erase(Traders, Ref(this));
    Base::OnDestroy(isClearing);
}

// The vehicle is part of the view, and wakes far away. Unless it was out when the game was left, it stands at home:
// only a return is to be celebrated.
void EntityTrader::OnViewEnable() {
    Base::OnViewEnable();
    targetObject = GetViewComponentInChildren<Vehicle>();
    if (targetObject && IsRepaired() && !isVehicleOut) targetObject->SummonInstant();
    if (targetObject) targetObject->OnReturnEvent.AddOnce<&EntityTrader::OnReturn>(this);
    TryCall();
}

void EntityTrader::OnViewDisable() {
    if (targetObject) targetObject->OnReturnEvent.Remove<&EntityTrader::OnReturn>(this);
    targetObject = nullptr;
    Base::OnViewDisable();
}

void EntityTrader::OnReturn() {
    isVehicleOut = false;
    OnAvailable();
}

void EntityTrader::SetUpTrade(bool clearExisting) {
    GenerateItems(clearExisting);
    RefreshSellingSlots();
}

void EntityTrader::OnRepaired(EntityBase& repaired) {
    if (&repaired != this) return;
    SetUpTrade(false);
    TryCall();
}

void EntityTrader::Refresh(Player& player) {
    if (&player == GetPlayer() && IsRepaired()) SetUpTrade(false);
}

void EntityTrader::TryCall() {
    if (!IsRepaired()) {
        if (targetObject) targetObject->Send();
        return;
    }
    // It may have become repaired without a word, as for a farm that begins at a higher level.
    RefreshSellingSlots();
    if (IsSaleRunning()) return StartTimer();
    if (items.empty()) GenerateItems(true);
    if (IsAvailable()) OnAvailable();
    else targetObject->Summon();
}

// Saving

void EntityTrader::Offer::Serialize(JsonObject& json) const {
    if (IsBought) json.Set("b", true);
    json.Set("k", PriceKoef);
}

void EntityTrader::Offer::Deserialize(const JsonObject& json) {
    constexpr float mostKoef = 1000;
    IsBought = json.Get("b", false);
    PriceKoef = json.GetWithin("k", 1.f, 0, mostKoef);
}

void EntityTrader::Sale::Serialize(JsonObject& json) const {
    if (Time > 0) json.Set("t", Time);
}

void EntityTrader::Sale::Deserialize(const JsonObject& json) {
    Time = json.GetWithin("t", int64_t(0), 0, Clocks::LastSecond);
}

// No farm has more slots, or more goods on offer. Each of them is a row in a window.
static constexpr int mostSlots = 500;

template <class Stack> static JsonArray Written(const std::vector<Stack>& stacks) {
    JsonArray json;
    for (const Stack& stack : stacks)
        if (stack) json.Add(stack.Serialize());
    return json;
}

// A kind that the table doesn't know is kept: a mistake there must not cost the player his goods.
template <class Stack> static std::vector<Stack> Read(const JsonArray& json) {
    std::vector<Stack> stacks;
    for (const JsonValue& value : json) {
        if (stacks.size() == mostSlots) break;
        if (Stack stack{value.AsObject()}; stack.Count() > 0) stacks.push_back(stack);
    }
    return stacks;
}

JsonObject EntityTrader::Serialize() {
    JsonObject json = Base::Serialize();
    if (!json || !IsRepaired()) return json;
    Player& player = *GetPlayer();

    if (IsSaleRunning()) {
        json.Set("t", NextAvailable().ToBinary());
        json.Set("tl", nextAvailableDuration);
        json.Set("st", SaleEnd());  // over the entity's state, which copes with that
    }
    // Here a restock falls due while the game runs.
    RestockIfDue();
    if (!items.empty()) json.Set("g", Written(items));
    if (std::ranges::any_of(itemsSelling, &ItemTimed::TimerStarted)) json.Set("sl", Written(itemsSelling));
    if (buyPaidSlotCount > 0) json.Set("p", buyPaidSlotCount);
    if (sellPaidSlotCount > 0) json.Set("sp", sellPaidSlotCount);
    if (IsHired()) json.Set("c", contractEndTime);
    if (nextSearchTime > Clocks::Time()) json.Set("s", nextSearchTime);
    if (!foundItems.empty()) json.Set("f", Written(foundItems));
    if (itemRequested) json.Set("rq", itemRequested->id);
    if (player.IsDateChangedNow()) promoteTimes = requestsMade = 0;
    if (requestsMade > 0) json.Set("rqm", requestsMade);
    if (promoteTimes > 0) json.Set("pr", promoteTimes);
    return json;
}

void EntityTrader::Deserialize(const JsonObject& json) {
    constexpr int longestSale = 30 * 86'400, mostTimes = 1'000'000;
    Base::Deserialize(json);
    Player& player = *GetPlayer();
    // Older saves kept the repair here.
    if (repairableData && (json.Get("r", false) || json.Get("rp", false))) repairableData->SetIsRepaired(true);
    routine.Stop();

    // When a sale ends stands in its goods.
    isVehicleOut = json["t"].As<int64_t>().has_value();
    nextAvailableDuration = json.GetWithin("tl", 0, 0, longestSale);

    bool isNewDay = player.IsDateChanged();
    requestsMade = isNewDay ? 0 : json.GetWithin("rqm", 0, 0, mostTimes);
    promoteTimes = isNewDay ? 0 : json.GetWithin("pr", 0, 0, mostTimes);
    itemRequested = ItemDatabase::Instance()[json.Get("rq", -1)];
    buyPaidSlotCount = json.GetWithin("p", 0, 0, mostSlots);
    sellPaidSlotCount = json.GetWithin("sp", 0, 0, mostSlots);

    bool isRestockDue = std::ranges::any_of(RestockHours, [&](int hour) { return player.IsTimeReachedOffline(hour); });
    if (!isRestockDue && json.Has("g")) items = Read<ItemFlagged>(json.GetArray("g"));
    // What a broken one drew would be lost, and with it the orders that come only once.
    else if (IsRepaired()) GenerateItems(true);
    itemsSelling = Read<ItemTimed>(json.GetArray("sl"));
    RefreshSellingSlots();

    contractEndTime = json.GetWithin("c", int64_t(0), 0, Clocks::LastSecond);
    nextSearchTime = json.GetWithin("s", int64_t(0), 0, Clocks::LastSecond);
    foundItems = Read<ItemFlagged>(json.GetArray("f"));
    // Without its length, a sale that lies far ahead would keep him away for good.
    if (nextAvailableDuration == 0) nextAvailableDuration = GetWaitTime(itemsSelling);
    BoundWaits();
    TryCall();
}
