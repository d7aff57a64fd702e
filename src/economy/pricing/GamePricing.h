#pragma once

#include "core/formulas/Expression.h"
#include "economy/pricing/Recalculator.h"
#include "engine/scene/Component.h"
#include "state/items/Item.h"

// What time and coins cost in premium currency, and each item kind's price, time and experience after upgrades.
// The one that became active last answers; asking a price without any is a mistake, and throws.
class GamePricing : public Component {
    OBJECT(GamePricing, Component)
public:
    // A step of a table, whose rows ascend. It serves values up to and including its own; the last serves all beyond.
    struct ValuePrice {
        RECORD(ValuePrice)
        int Value = 0, Price = 0;
        ExpressionSavedArgs Expression;  // in place of the price: of V, the value, and L, the player's level
    };

    // A formula for all entries that have the very same category settings as this one.
    struct ExpressionBySettings {
        RECORD(ExpressionBySettings)
        bool AppliesTo(const DatabaseEntry* other) const;

        Ref<DatabaseEntry> Entry;
        ExpressionSavedArgs Expression;
    };

    // Something timed, whose speed-up can be priced.
    class IHandle {
    public:
        // The seconds left.
        virtual int Timer() const = 0;
        // Its kind, which selects the category rows.
        virtual const DatabaseEntry* Entry() const = 0;

    protected:
        ~IHandle() = default;
    };
    // Those that are none are passed over.
    using Handles = std::span<const IHandle* const>;

    // Subscribers may change a price, in their order. Each that comes or goes raises PriceCalculationModified.
    class PriceHook {
    public:
        template <auto Function, class... Owner> void AddOnce(Owner*... owner) {
            subscribers.template AddOnce<Function>(owner...);
            PriceCalculationModified();
        }
        template <auto Function, class... Owner> void Remove(Owner*... owner) {
            subscribers.template Remove<Function>(owner...);
            PriceCalculationModified();
        }
        double Apply(double price) const { return subscribers(price), price; }

    private:
        Event<double&> subscribers;
    };

    static inline PriceHook TimePriceCalculate, CoinPriceCalculate;
    static inline Event<> PriceCalculationModified;

    static double SpeedUpPrice(int seconds);
    // The hook is asked before the category's formula, and again after it.
    static double SpeedUpPrice(int seconds, const DatabaseEntry* entry);
    static double SpeedUpPrice(const IHandle* handle);
    // All at once, for less than their sum.
    static double SpeedUpPrice(Handles handles);
    // The fraction that this takes off.
    static float MassSpeedUpDiscount(Handles handles);

    static double CoinPrice(double coins);
    // The price of its worth in coins; but for a currency, at least one a piece.
    static double ItemPrice(const Item& item);
    static double ItemPrice(const ItemList& items);

    // The seconds that one tap takes off a timer with that many left.
    static int TapSpeedUpTime(int64_t seconds, const DatabaseEntry* entry = nullptr);

    // 0 for a value that is not above 0.
    static double FindValue(std::span<const ValuePrice> table, double value);

    // Over BasicPrice, ExpOnUse and BasicTime. Becoming active drops their modifiers, so this stands before the player.
    static inline Recalculator<double> PriceMultiplier, ExpMultiplier;
    static inline Recalculator<int> TimeMultiplier;
    // 0 for no kind.
    static double GetFinalPrice(const ItemData* kind);
    static double GetFinalExp(const ItemData* kind);
    static int GetFinalTime(const ItemData* kind);

    void OnEnable() override;

private:
    static const GamePricing& Tables();

    static inline Ref<GamePricing> instance;

    std::vector<ValuePrice> TimeToGems, CoinToGems, TapSpeedup;
    // Of X, what the table answered.
    std::vector<ExpressionBySettings> SettingsExpressions, TapSettingsExpressions;
    // Of NUM, the number of timers.
    std::vector<ExpressionBySettings> SettingsMassExpressions;
    ExpressionSavedArgs MassDiscountDefault = "0.2";
};
