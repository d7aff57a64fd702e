#pragma once

#include "core/collections/FloatPair.h"
#include "core/collections/IntPair.h"
#include "core/formulas/Expression.h"
#include "core/time/DateTime.h"
#include "state/entities/EntityBase.h"
#include "state/items/ExtendedItem.h"
#include "state/items/ItemLight.h"
#include "state/items/ValuesByTag.h"

class ComponentRepairableData;
class TaskData;
class Vehicle;

// A market. Once repaired it offers a stock of goods, sells those that the player loads into its slots, and finds or
// orders goods that he asks for. What it sells is gone for a while, and then waits as coins. Its vehicle, if its view
// has one, is away meanwhile.
//
// A kind sells as a pack, where all loaded goods leave together at the player's word, or in multi mode, where each slot
// is sold as it is loaded. All times but NextAvailable are seconds of the game clock.
class EntityTrader : public EntityBase {
    OBJECT(EntityTrader, EntityBase)
public:
    struct Offer {
        void Serialize(JsonObject& json) const;
        void Deserialize(const JsonObject& json);

        bool IsBought = false;
        float PriceKoef = 1;
    };
    // Goods for sale; item->IsBought.
    class ItemFlagged : public ExtendedItem<ItemFlagged, Offer> {
    public:
        using ExtendedItem::ExtendedItem;
        ItemFlagged() = default;
        void Init(const EntityTrader& owner) const;
        Item PriceItem() const;
    };

    struct Sale {
        void Serialize(JsonObject& json) const;
        void Deserialize(const JsonObject& json);

        int64_t Time = 0;  // at which the sale ends; 0 while the goods are only loaded
        bool UsedSpeedUp = false;
    };
    // The player's goods in a slot.
    class ItemTimed : public ExtendedItem<ItemTimed, Sale> {
    public:
        using ExtendedItem::ExtendedItem;
        ItemTimed() = default;
        // Both are false for none.
        bool TimerStarted() const;
        // Its coins wait.
        bool TimerReached() const;
    };
    using SellingSlots = std::vector<ItemTimed>;  // an empty one holds none

    struct HirePrice {
        RECORD(HirePrice)
        int Hours = 24;
        ItemLight Price;
    };
    enum class Result { Success, NotInTheList, NotEnoughSpace, NotEnoughMoney };

    Event<> OnSend, OnAvailable, OnItemUpdate, OnHired;
    Event<const Item&> OnRewardReady, OnGotReward;
    Event<const ItemFlagged&> OnBought;
    static inline std::vector<Ref<EntityTrader>> Traders;

    // How the kind trades, as authored

    // Of L, the player's level, F, his number of friends, C, the slots bought so far, p, the goods' value, l, the
    // level again, and P, the price of the kind that is searched for.
    int StockGenerator = 0;
    std::vector<int> RestockHours;
    Expression buyItems = "2 + L * 0.25";
    FloatPair buyKoef{1, 1.2f};
    int RestockPrice = 5;
    Expression buyPaidSlotPrice = "C * 2 + 1";
    Expression maxSellItems = "4";
    bool SellAsPack = true;
    int sellSpeedUpPrice = -1;  // for each running sale; below 1 the general price is taken
    float sellPromotePercentage = 0.1f;
    float sellKoef = 0.9f;
    Expression sellPaidSlotPrice = "C * 2 + 1";
    Expression WaitTime = "round(p / (1 + 0.1 * l)) * 30", SpeedupWaitTime = "0";
    RangeByTag MaxSellCount;            // the right value holds with the subscription
    std::vector<HirePrice> HirePrices;  // nothing reads it
    int SearchTimeout = 3600;
    std::vector<IntPair> searchItemCount;
    Expression searchItemCountKoef = "clamp(5-(P-11)*0.1,1,5)";
    FloatPair foundItemPrices{2, 2.5f};
    std::vector<ItemLight> RequestPrices;
    CountByTag RequestGetCount;  // nothing reads it

    bool IsRepaired() const;
    // Its vehicle is not away.
    bool IsAvailable() const;
    bool IsSaleRunning() const;
    // Nothing is being sold, and the vehicle is back.
    bool IsSold() const { return !IsSaleRunning() && IsAvailable(); }
    // When the last sale is over, also as seconds of the game clock.
    DateTime NextAvailable() const { return nextAvailable; }
    int64_t SaleEnd() const;
    int NextAvailableDuration() const { return nextAvailableDuration; }
    // Its own player has reached a level.
    void Refresh(Player& player);
    // Brings it into the state that its times describe.
    void TryCall();
    void OnReturn();

    // The stock (TraderStock.cpp)

    std::vector<ItemFlagged>& Items() { return items; }
    TaskData* Generator() const;
    int BuyItems() const;
    // Fills it up. The first item of an empty stock is the one that was requested, which ends the request.
    void GenerateItems(bool clearExisting);
    // Whether an hour has struck for which the stock wasn't renewed yet. The first save renews it, or whoever looks at
    // the stock before.
    bool IsRestockDue() const;
    void RestockIfDue();
    Item GetBuyPrice(const ItemFlagged& item) const { return item.PriceItem(); }
    Result CanBuy(const ItemFlagged& item) const;
    // Forced: it has been paid. What hinders the player is shown to him.
    bool Buy(const ItemFlagged& item, bool forced, SceneObject* origin);
    Item BuySlotPrice() const;
    void BuyStockSlot();
    int BuySpeedupPrice() const { return RestockPrice; }
    void BuySpeedup();

    // Selling (TraderSales.cpp)

    int MaxSellItems() const;
    void RefreshSellingSlots();
    ItemTimed SellingGetItem(int slot) const;
    int SellingGetSlot(const Item& item) const;
    // Of a copy; none empties the slot. Goods whose sale has begun stay.
    void SellingLoad(int slot, const Item& item);
    // Lowers what is loaded there to what the player has not used meanwhile.
    void SellingAdjust(int slot);
    bool CanSell(const Item& item) const;
    // Whether the player has all that is loaded.
    bool CanSell() const;
    // Of all loaded goods. What the player lacks meanwhile he may buy.
    bool Sell(bool forced);
    int GetWaitTime(const SellingSlots& goods) const { return GetWaitTime(WaitTime, goods); }
    int GetWaitTime(const Expression& formula, const SellingSlots& goods) const;
    Item GetSellPrice(const Item& item) const;
    int GetMaxSellCount(const ItemData* kind) const;
    // Loaded; and those whose sale runs.
    SellingSlots GetItemsSelling() const;
    SellingSlots GetItemsBeeingSold() const;
    bool IsPendingReward() const;
    // True also when there was nothing to collect; false when there was no room.
    bool GetReward(int slot);
    bool GetReward();
    void StartTimer();
    double SellSpeedUpPrice() const;
    void SellSpeedup(bool forceInstant);
    // From the goods, whenever their times change.
    void RefreshAvailableTime();
    Item SellSlotPrice() const;
    void BuySellSlot();
    // Promotions are not offered.
    bool CanSellPromote() const { return false; }
    Item SellPromotePrice(const ItemTimed& item) const;
    void SellPromote(const ItemTimed& /*item*/) {}

    // Services (TraderServices.cpp)

    bool IsHired() const;
    void Hire(const HirePrice& contract);
    bool IsSearchAvailable() const;
    // None unless it is hired and rested.
    std::vector<ItemFlagged> Search(const ItemData* kind);
    const std::vector<ItemFlagged>& FoundItems() const { return foundItems; }
    void BuyHired(const ItemFlagged& offer);
    ItemData* ItemRequested() const;
    void SetItemRequested(const ItemData* kind);
    // None when it is free, and when no price is authored.
    Item GetRequestPrice() const;
    bool Request(const ItemData* kind);

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    void OnRepaired(EntityBase& repaired);
    void SetUpTrade(bool clearExisting);
    Item Gems(const Expression& formula, int slotsBought) const;

    Routine TimerPack();
    Routine TimerMulti();
    void EndSale();
    void BoundWaits();

    Ref<Vehicle> targetObject;
    bool isVehicleOut = false;  // with the goods; also between the vehicle's views
    // The entity's own component, which stays readable as long as it does.
    ComponentRepairableData* repairableData = nullptr;
    RoutineHandle routine;

    std::vector<ItemFlagged> items, foundItems;
    DateTime restocked;
    SellingSlots itemsSelling;
    DateTime nextAvailable;
    int nextAvailableDuration = 0;  // of the last sale; nothing waits longer
    int buyPaidSlotCount = 0, sellPaidSlotCount = 0;
    int64_t contractEndTime = 0, nextSearchTime = 0;
    Ref<ItemData> itemRequested;
    int requestsMade = 0, promoteTimes = 0;
};
