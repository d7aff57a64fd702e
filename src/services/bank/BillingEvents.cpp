/*
 * Turns two PlayerValue events into statistics: a validated purchase is reported twice, by package
 * and then by currency and price, and a reached spending point once.
 */
#include "services/bank/BillingEvents.h"

#include "services/bank/PlayerValue.h"
#include "services/statistics/Statistics.h"

static void ReportPurchase(const std::string& packageId, float price, const std::string& currency) {
    Statistics::SetEvent(StatEvent::PAYMENT, packageId);
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, currency, price);
}

// A point of 50 is sent as PURCHASE50.
static void ReportValue(int point) { Statistics::SetEvent(StatEvent::EVENT, Format("PURCHASE{0}", point)); }

void BillingEvents::SubscribeEvents() {
    PlayerValue::OnPurchaseValidated.AddOnce<&ReportPurchase>();
    PlayerValue::OnValueReached.AddOnce<&ReportValue>();
}
