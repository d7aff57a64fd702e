#pragma once

#include "engine/object/Ref.h"
#include "engine/system/Json.h"

class VirtualGood;

// Profiles keep the numbers.
enum class PurchaseStatus { Pending, Valid, NotValid, inProgress };

// The record of one purchase.
struct PurchaseData {
    std::string receipt, purchaseToken;  // never logged, and dropped once the purchase is judged
    std::string transactionId;
    std::string packageId;    // the bundle's tag; the product id where there is no bundle
    std::string packageName;  // the product id
    std::string isoCurrencyCode;
    float localizedPrice = 0;
    PurchaseStatus status = PurchaseStatus::Pending;
    int64_t date = 0;
    std::string purchaseTime;
    Ref<VirtualGood> good;  // not saved

    void addParams(std::string storeReceipt, std::string transaction, std::string packageSKU, std::string currency,
                   float price);
    // One that was judged never becomes pending again.
    void setState(PurchaseStatus state);

    JsonObject Serialize() const;
    static PurchaseData Deserialize(const JsonObject& json);
};
