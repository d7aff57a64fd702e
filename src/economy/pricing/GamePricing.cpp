/*
 * Prices time, coins and items by finding a step in a table and passing the result through hooks
 * and, for some categories, a formula. The component enabled last supplies the tables, and Tables
 * throws when there is none. Speed-up prices build on each other: seconds, then an entry, then a
 * handle, and finally a group whose sum is discounted.
 */
#include "economy/pricing/GamePricing.h"

#include "engine/object/Fields.h"
#include "state/items/ItemDatabase.h"
#include "state/player/Player.h"

FIELDS(GamePricing::ValuePrice, Value, Price, Expression)
FIELDS(GamePricing::ExpressionBySettings, Entry, Expression)
FIELDS(GamePricing, TimeToGems, SettingsExpressions, MassDiscountDefault, SettingsMassExpressions, CoinToGems,
       TapSpeedup, TapSettingsExpressions)

namespace {

const Expression* FindFormula(std::span<const GamePricing::ExpressionBySettings> rows, const DatabaseEntry* entry) {
    // The first matching row wins, even if its formula is undefined, so callers that need a
    // defined one must test for it.
    for (const auto& row : rows)
        if (row.AppliesTo(entry)) return &row.Expression;
    return nullptr;
}

template <class T> std::vector<T> ByItemId(T ItemData::*member) {
    // Indexed by item id, hence one more than the highest. Ids that no kind uses keep 0.
    std::vector<T> values(size_t(ItemDatabase::Instance().MaxID() + 1));
    for (const ItemData* kind : ItemDatabase::Instance()) values[size_t(kind->id)] = kind->*member;
    return values;
}

}

bool GamePricing::ExpressionBySettings::AppliesTo(const DatabaseEntry* other) const {
    return Entry && other && &Entry->Settings() == &other->Settings();
}

void GamePricing::OnEnable() {
    instance = this;
    PriceMultiplier.Init(ByItemId(&ItemData::BasicPrice));
    ExpMultiplier.Init(ByItemId(&ItemData::ExpOnUse));
    TimeMultiplier.Init(ByItemId(&ItemData::BasicTime));
}

const GamePricing& GamePricing::Tables() {
    if (!instance) throw std::logic_error("A price is asked, but the scene has no GamePricing");
    return *instance;
}

double GamePricing::FindValue(std::span<const ValuePrice> table, double value) {
    if (value <= 0 || table.empty()) return 0;
    const ValuePrice& row =
        *std::find_if(table.begin(), table.end() - 1, [&](const ValuePrice& step) { return step.Value >= value; });
    if (!row.Expression.IsDefined()) return row.Price;
    // Without a player the formula is evaluated as for level 1.
    return row.Expression.Evaluate({{"L", Player::Current() ? Player::Current()->Level() : 1}, {"V", value}});
}

double GamePricing::SpeedUpPrice(int seconds) {
    return TimePriceCalculate.Apply(FindValue(Tables().TimeToGems, seconds));
}

double GamePricing::SpeedUpPrice(int seconds, const DatabaseEntry* entry) {
    double price = SpeedUpPrice(seconds);
    if (const Expression* formula = FindFormula(Tables().SettingsExpressions, entry); formula && formula->IsDefined())
        price = formula->EvaluateToInt({{"X", price}});
    return TimePriceCalculate.Apply(price);
}

double GamePricing::SpeedUpPrice(const IHandle* handle) {
    return handle ? SpeedUpPrice(handle->Timer(), handle->Entry()) : 0;
}

// The share is of single precision on purpose: there 1 - 0.2 is a hair above 0.8, so 60 comes to 48 and not to 47.
double GamePricing::SpeedUpPrice(Handles handles) {
    constexpr float freeUpTo = 0.1f;
    double sum = 0;
    for (const IHandle* handle : handles) sum += SpeedUpPrice(handle);
    // A tiny sum is free before any discount is worked out.
    if (sum <= freeUpTo) return 0;
    float share = 1 - MassSpeedUpDiscount(handles);
    return std::max(std::floor(sum * share), 0.0);
}

float GamePricing::MassSpeedUpDiscount(Handles handles) {
    const Expression* formula = nullptr;
    int count = 0;
    for (const IHandle* handle : handles) {
        if (!handle) continue;
        ++count;
        // The first handle whose category has a row sets the formula for the whole group, so their
        // order matters when categories are mixed.
        if (!formula) formula = FindFormula(Tables().SettingsMassExpressions, handle->Entry());
    }
    if (count == 0) return 0;
    // NUM counts the handles that exist, not the length of the span: three entries with one null
    // give 2.
    return float((formula ? *formula : Tables().MassDiscountDefault).Evaluate({{"NUM", count}}));
}

double GamePricing::CoinPrice(double coins) { return CoinPriceCalculate.Apply(FindValue(Tables().CoinToGems, coins)); }

double GamePricing::ItemPrice(const Item& item) {
    const ItemData* kind = item.Data();
    if (!kind) return 0;
    // Five pieces worth 2 coins each cost what 10 coins cost, but no less than 5. A currency has
    // no such floor.
    return std::max(CoinPrice(item.Count() * kind->BasicPrice), kind->Settings().IsCurrency ? 0 : item.Count());
}

double GamePricing::ItemPrice(const ItemList& items) {
    double sum = 0;
    // Each stack is looked up in the table by itself, so the sum may differ from the price of
    // their joint worth in coins.
    for (const Item& item : items) sum += ItemPrice(item);
    return sum;
}

int GamePricing::TapSpeedUpTime(int64_t seconds, const DatabaseEntry* entry) {
    int perTap = TruncateTo(FindValue(Tables().TapSpeedup, double(seconds)));
    // Unlike FindFormula, this passes over matching rows without a defined formula, so a later row
    // can still apply.
    for (const ExpressionBySettings& row : Tables().TapSettingsExpressions)
        if (row.AppliesTo(entry) && row.Expression.IsDefined()) return row.Expression.EvaluateToInt({{"X", perTap}});
    return perTap;
}

// These three read what OnEnable filled and don't go through Tables, so its check for a missing
// component doesn't cover them.
double GamePricing::GetFinalPrice(const ItemData* kind) { return PriceMultiplier.GetValue(kind); }
double GamePricing::GetFinalExp(const ItemData* kind) { return ExpMultiplier.GetValue(kind); }
int GamePricing::GetFinalTime(const ItemData* kind) { return TimeMultiplier.GetValue(kind); }
