/*
 * Starts the app events service unless it is already initialised, and logs each payment as a
 * purchase; one that comes before the service is ready is dropped.
 */
#include "services/statistics/StatisticsHandleFacebook.h"

#include "engine/object/Fields.h"
#include "services/analytics/AppEventsPort.h"

FIELDS(StatisticsHandleFacebook)

void StatisticsHandleFacebook::OnStart() {
    if (AppEventsPort* service = AppEventsPort::Current; service && !service->IsInitialized()) service->Initialize();
}

void StatisticsHandleFacebook::SetEventPayment(std::string_view, int, std::string_view type, float price) {
    if (AppEventsPort* service = AppEventsPort::Current; service && service->IsInitialized())
        service->LogPurchase(price, type);
}
