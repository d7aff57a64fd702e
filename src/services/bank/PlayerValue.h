#pragma once

#include "core/formulas/Expression.h"
#include "services/bank/PurchaseData.h"
#include "state/player/PlayerStored.h"

// The segments by which offers and advertising tell players apart.
enum class SpendingType { Unknown = 1, NotSpend = 2, WillSpend = 4, IsPaying = 8 };
ENUM(SpendingType, Unknown, NotSpend, WillSpend, IsPaying)
FLAGS(SpendingType)
enum class StayingType { Unknown = 1, NotStay = 2, WillStay = 4 };
ENUM(StayingType, Unknown, NotStay, WillStay)
FLAGS(StayingType)

enum class SpendingValue { FreeCustomer, PayingCustomer, FormerSubscriber, CurrentSubscriber };
ENUM(SpendingValue, FreeCustomer, PayingCustomer, FormerSubscriber, CurrentSubscriber)

// A player's purchases, and what follows from them.
class PlayerValue : public PlayerStored<PlayerValue> {
    OBJECT(PlayerValue, PlayerStoredBase)
public:
    // The bundle's tag, the price and its currency.
    static inline Event<const std::string&, float, const std::string&> OnPurchaseValidated;
    // For each of customEventPoints that the lifetime value comes to.
    static inline Event<int> OnValueReached;

    const std::vector<PurchaseData>& PurchaseList() const { return purchases; }
    // Accepts it, and saves unless something forbids that. Whether the profile was stored.
    bool RegisterPurchase(PurchaseData record);
    // Never for an empty id.
    bool IsRegistered(std::string_view transactionId) const;

    // The lifetime value: the sum of the authored prices, each rounded.
    float CrudeLTV() const { return crudeLTV; }
    void AddCrudeLTV(float value);

    bool isPaying() const;
    SpendingType Spending() const { return isPaying() ? SpendingType::IsPaying : willPay; }
    StayingType Staying() const { return willStay; }
    SpendingValue SpendingCategory() const;
    double SpendingPower() const;
    double GemStoringNorm() const;
    double CoinStoringNorm() const;

    // Over the records of that bundle that aren't pending. For the count and the sum, no tag stands for all.
    int GetBuyCount(std::string_view tag = "") const;
    // In hundredths of whichever currencies were paid.
    int GetBuySum(std::string_view tag = "") const;
    int64_t GetLastBuy(std::string_view tag) const;

    std::string_view GetNameShort() const override { return "ltv"; }
    std::string_view GetNameFull() const override { return "Life Time Value"; }
    // Also during a visit, like the premium currency that it follows.
    bool CanSave() const override { return Player::IsCurrent(GetPlayer()); }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

    void OnWake() override;

private:
    void OnItemsUpdated(Player& owner, int id, double difference);

    std::vector<int> customEventPoints{1,  2,  3,  5,  8,   10,  15,  20,  30,  40, 50,
                                       60, 70, 80, 90, 100, 110, 120, 130, 140, 150};
    Expression whaleDefiner;     // of "L" and "S", which is gemsSpent
    Expression gemStoringNorm;   // of "L" and "SP", the spending power
    Expression coinStoringNorm;  // of "L"
    SpendingType willPay = SpendingType::NotSpend;
    StayingType willStay = StayingType::Unknown;

    std::vector<PurchaseData> purchases;
    float crudeLTV = 0;
    double gemsSpent = 0;  // despite its name, gains less losses
};
