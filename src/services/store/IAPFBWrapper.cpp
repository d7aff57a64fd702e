/*
 * Turns a payment result from the network's dialog into a Delivery for the base class, which
 * grants the goods. HandleResult drops failed and incomplete results. Consume runs only as the
 * delivery's confirm callback, so after a save.
 */
#include "services/store/IAPFBWrapper.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/web/WebForm.h"

FIELDS(IAPFBWrapper)

void IAPFBWrapper::HandleResult(const Result* result) {
    if (!result) return Log::Info("Null Response");
    if (!result->error.empty()) return Log::Error("FB result : " + result->error);
    if (!result->dictionary) return Log::Info("empty ResultDictionary");

    std::string sku = result->dictionary.Get("product_id", ""), token = result->dictionary.Get("purchase_token", "");
    if (sku.empty() || token.empty()) return Log::Info("empty product");
    // The token serves as the key, by which IsHeld drops a repeat. Without a record, Grant relies
    // on the given marks alone.
    Receive({sku, token, std::nullopt, {this, [this, token] { Consume(token); }}});
}

void IAPFBWrapper::Consume(const std::string& purchaseToken) {
    if (!network) return Log::Error("There is no network to tell that a purchase was used", this);
    network->Post(Format("/{0}/consume?access_token={1}", WebForm::Escape(purchaseToken),
                         WebForm::Escape(network->AccessToken())));
}
