/*
 * Keeps a player's purchase records and answers from them whether he pays, how often and how much.
 * A purchase enters as pending, is announced, becomes valid, raises the lifetime value and is
 * saved with the profile. Gem movements are added up alongside and feed the formulas for spending
 * power and norms.
 */
#include "services/bank/PlayerValue.h"

#include "engine/object/Fields.h"
#include "services/bank/BankBundles.h"
#include "state/items/PlayerItems.h"

FIELDS(PlayerValue, customEventPoints, whaleDefiner, gemStoringNorm, coinStoringNorm, willPay, willStay)

static bool CountsAsBought(const PurchaseData& record, std::string_view tag) {
    // Asks for "not pending" where isPaying asks for Valid. An empty tag fits every record.
    return record.status != PurchaseStatus::Pending && (tag.empty() || record.packageId == tag);
}

void PlayerValue::OnWake() { PlayerItems::ItemsUpdatedEventGlobal.Add<&PlayerValue::OnItemsUpdated>(this); }

void PlayerValue::OnItemsUpdated(Player& owner, int id, double difference) {
    // The event is global, so it is narrowed to this object's owner, to the current player and to
    // gems.
    if (&owner == GetPlayer() && Player::IsCurrent(&owner) && id == Item::GemID()) gemsSpent += difference;
}

// Listeners are guarded: a purchase that isn't accepted would be delivered and granted again. The save isn't forced:
// it would end a lesson in its middle for good, and the store delivers again what no save holds.
bool PlayerValue::RegisterPurchase(PurchaseData record) {
    record.setState(PurchaseStatus::Pending);
    // An index rather than a reference, since a listener that appends to purchases may move its
    // storage.
    const size_t place = purchases.size();
    purchases.push_back(record);

    const VirtualGood* good = record.good;
    // Price and currency fall back separately: a record with a price but no currency takes only
    // the currency from the good.
    float price = record.localizedPrice > 0 ? record.localizedPrice : good ? good->Price() : 0;
    std::string currency = record.isoCurrencyCode.empty() && good ? good->Currency() : record.isoCurrencyCode;
    Guarded(this, [&] { OnPurchaseValidated(record.packageId, price, currency); });
    // A record that came in pending counts only from here, so a listener above that asks isPaying
    // gets the answer from before this purchase. This also drops the receipt ahead of the save.
    purchases.at(place).setState(PurchaseStatus::Valid);

    // Price and currency have been announced already, so this lookup serves the lifetime value
    // alone. A bundle that the catalogue lacks adds 1.
    if (!good) good = BankBundles::getByTag(record.packageId);
    Guarded(this, [&] { AddCrudeLTV(good ? good->DefaultPrice() : 1); });
    return GetPlayer()->Save();
}

bool PlayerValue::IsRegistered(std::string_view transactionId) const {
    // Without the check for an empty id, any valid record lacking an id would match.
    return !transactionId.empty() && std::ranges::any_of(purchases, [&](const PurchaseData& record) {
        return record.status == PurchaseStatus::Valid && record.transactionId == transactionId;
    });
}

void PlayerValue::AddCrudeLTV(float value) {
    // Going from 4 by 4.99 gives 9, which tells of the points 5 and 8, but not of 10.
    const int64_t before = RoundTo(crudeLTV), after = before + RoundTo(value);
    // Stored before the loop, so listeners already read the new value.
    crudeLTV = float(after);
    for (int point : customEventPoints) {
        // Leaving early relies on customEventPoints being in ascending order.
        if (point > after) break;
        if (point > before) OnValueReached(point);
    }
}

bool PlayerValue::isPaying() const {
    return std::ranges::find(purchases, PurchaseStatus::Valid, &PurchaseData::status) != purchases.end();
}

SpendingValue PlayerValue::SpendingCategory() const {
    return isPaying() ? SpendingValue::PayingCustomer : SpendingValue::FreeCustomer;
}

// Needs a current player for the level. A formula result of 20 becomes 100 for a payer.
double PlayerValue::SpendingPower() const {
    constexpr double payerFactor = 5;
    return whaleDefiner.Evaluate({{"L", Player::Current()->Level()}, {"S", gemsSpent}}) *
           (isPaying() ? payerFactor : 1);
}

double PlayerValue::GemStoringNorm() const {
    // SP already contains the payer factor, so a first purchase moves this norm too.
    return gemStoringNorm.Evaluate({{"L", Player::Current()->Level()}, {"SP", SpendingPower()}});
}

double PlayerValue::CoinStoringNorm() const { return coinStoringNorm.Evaluate({{"L", Player::Current()->Level()}}); }

int PlayerValue::GetBuyCount(std::string_view tag) const {
    return int(std::ranges::count_if(purchases, [&](const auto& record) { return CountsAsBought(record, tag); }));
}

int PlayerValue::GetBuySum(std::string_view tag) const {
    double sum = 0;
    for (const PurchaseData& record : purchases)
        if (CountsAsBought(record, tag)) sum += record.localizedPrice;
    // Rounded once, at the end: 4.99 and 1.99 give 698.
    return RoundTo(sum * 100);
}

int64_t PlayerValue::GetLastBuy(std::string_view tag) const {
    // Stays 0 when nothing matches. Here an empty tag doesn't stand for all records.
    int64_t last = 0;
    for (const PurchaseData& record : purchases)
        if (record.status != PurchaseStatus::Pending && record.packageId == tag) last = std::max(last, record.date);
    return last;
}

JsonObject PlayerValue::Serialize() {
    JsonObject json{{"ltv", crudeLTV}, {"gem", gemsSpent}};
    JsonArray records;
    for (const PurchaseData& record : purchases) records.Add(record.Serialize());
    if (!purchases.empty()) json.Set("iaps", records);
    return json;
}

void PlayerValue::Deserialize(const JsonObject& json) {
    // What another profile has bought is not this one's.
    purchases.clear();
    crudeLTV = 0;
    gemsSpent = 0;
    // Comes after the resets, so a profile without this part starts from nothing.
    if (!json) return;

    // Up to 2^53 a double holds every whole number exactly, and gemsSpent is a double.
    constexpr int64_t mostGems = int64_t(1) << 53;
    crudeLTV = json.GetWithin("ltv", 0.f, 0, 1e9f);
    // Without a saved value it starts at twice the level, 20 at level 10, so the level has to be
    // loaded first.
    gemsSpent = double(json.GetWithin("gem", int64_t(GetPlayer()->Level()) * 2, -mostGems, mostGems));
    for (const JsonValue& record : json.GetArray("iaps"))
        if (record.IsObject()) purchases.push_back(PurchaseData::Deserialize(record.AsObject()));
}
