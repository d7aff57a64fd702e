/*
 * Passes each event straight to the current attribution port as named values; without a port the
 * event is dropped, as nothing is queued here.
 */
#include "services/statistics/StatisticsHandleAppsflyer.h"

#include "engine/object/Fields.h"
#include "services/analytics/AttributionPort.h"

FIELDS(StatisticsHandleAppsflyer)

void StatisticsHandleAppsflyer::SetEvent(std::string_view eventName, int level,
                                         std::span<const std::string> parameters) {
    AttributionPort* service = AttributionPort::Current;
    if (!service) return;
    AttributionPort::Values values{{"af_level", ToText(level)}};
    // The keys count from zero, so two parameters arrive as PARAM0 and PARAM1 beside af_level.
    for (size_t i = 0; i < parameters.size(); ++i) values[Format("PARAM{0}", i)] = parameters[i];
    service->SendEvent(eventName, values);
}

void StatisticsHandleAppsflyer::SetEventPayment(std::string_view eventName, int level, std::string_view currencyCode,
                                                float price) {
    AttributionPort* service = AttributionPort::Current;
    if (!service) return;
    // The currency isn't among the event's values, so it has to be set before the event is sent.
    service->SetCurrencyCode(currencyCode);
    service->SendEvent("af_add_payment_info",
                       {{"af_level", ToText(level)}, {"af_param_1", ToText(eventName)}, {"af_price", ToText(price)}});
}
