/*
 * Takes a purchase record from the store's data through its states into the profile and back.
 * addParams fills it and ties it to a good, and setState moves it on. Serialize and Deserialize
 * share their short keys, which must stay in step.
 */
#include "services/bank/PurchaseData.h"

#include "core/time/Clocks.h"
#include "services/bank/BankBundles.h"

// inProgress isn't a verdict, so a record in that state keeps its receipt.
static bool IsJudged(PurchaseStatus status) {
    return status == PurchaseStatus::Valid || status == PurchaseStatus::NotValid;
}

void PurchaseData::addParams(std::string storeReceipt, std::string transaction, std::string packageSKU,
                             std::string currency, float price) {
    receipt = std::move(storeReceipt);
    transactionId = std::move(transaction);
    packageName = std::move(packageSKU);
    isoCurrencyCode = std::move(currency);
    localizedPrice = price;
    status = PurchaseStatus::Pending;
    // packageSKU was moved from above, so the lookup has to read the member.
    good = BankBundles::getBySKU(packageName);
    packageId = good ? good->Tag : packageName;
}

void PurchaseData::setState(PurchaseStatus state) {
    // This looks at the old status and the check below at the new one, so the assignment must stay
    // between them.
    if (state == PurchaseStatus::Pending && IsJudged(status)) return;
    status = state;
    if (IsJudged(status)) receipt = purchaseToken = "";
}

JsonObject PurchaseData::Serialize() const {
    JsonObject json;
    if (!receipt.empty()) json.Set("r", receipt);
    json.Set("id", transactionId);
    json.Set("pack", packageId);
    json.Set("iso", isoCurrencyCode);
    json.Set("price", localizedPrice);
    // A check under way is saved as Pending, so after loading the record reads as not yet judged.
    json.Set("st", int(status == PurchaseStatus::inProgress ? PurchaseStatus::Pending : status));
    json.Set("dt", date);
    json.Set("pn", packageName);
    json.Set("tk", purchaseToken);
    json.Set("tm", purchaseTime);
    return json;
}

PurchaseData PurchaseData::Deserialize(const JsonObject& json) {
    // inProgress is the last enumerator, with value 3, which makes 4; a status added behind it
    // must take its place here.
    constexpr size_t statusCount = size_t(PurchaseStatus::inProgress) + 1;
    PurchaseData record;
    record.receipt = json.Get("r", "");
    record.transactionId = json.Get("id", "");
    record.packageId = json.Get("pack", "");
    record.isoCurrencyCode = json.Get("iso", "USD");
    record.localizedPrice = json.GetWithin("price", 0.f, 0, std::numeric_limits<float>::max());
    record.status = PurchaseStatus(json.GetIndex("st", statusCount, int(PurchaseStatus::Pending)));
    // A record without a date is dated to the moment of loading.
    record.date = json.Get("dt", Clocks::UnixTime());
    record.packageName = json.Get("pn", "");
    record.purchaseToken = json.Get("tk", "");
    record.purchaseTime = json.Get("tm", "");
    // good is still null here; packageId is what leads back to the bundle.
    return record;
}
