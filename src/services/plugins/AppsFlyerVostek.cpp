/*
 * Sets up the current AttributionPort from this build's bundle data, starts it, and keeps the JSON
 * that it later reports. OnStart gives up before InitializeWith when there is no service, no
 * bundle data, no app ID, or no key where the service needs one.
 */
#include "services/plugins/AppsFlyerVostek.h"

#include "core/platform/BundleManager.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "services/plugins/BundleDataAppsFLyer.h"

FIELDS(AppsFlyerVostek, isDebug, getConversionData)

static JsonObject ReceiveAttribution(std::string_view logName, std::string_view json) {
    // The raw text is logged before it is parsed, so an answer that can't be read is still in the
    // log.
    if (AttributionPort* service = AttributionPort::Current) service->WriteLog(logName, json);
    return JsonObject::FromJson(json);
}

void AppsFlyerVostek::OnStart() {
    AttributionPort* service = AttributionPort::Current;
    if (!service) return;
    service->SetDebug(isDebug);
    const auto* settings = BundleManager::GetData<BundleDataAppsFLyer>();
    if (!settings) return;

    const std::string devKey = service->NeedsKey() ? settings->DevKey() : "";
    if (service->NeedsKey() && devKey.empty()) return Log::Error("DevKey not set for appsFlyer ");
    if (settings->appID.empty()) return Log::Error("AppID not set for appsFlyer ");

    Log::Info(Format("Start Appsflyer {0} for {1}", service->Version(), settings->appID));
    // With getConversionData off no receiver is passed, yet the service is started all the same.
    service->InitializeWith(devKey, getConversionData ? this : nullptr);
    service->Start();
}

void AppsFlyerVostek::OnConversionData(std::string_view json) {
    conversionData = ReceiveAttribution("didReceiveConversionData", json);
}

void AppsFlyerVostek::OnAppOpenAttribution(std::string_view json) {
    appOpenAttribution = ReceiveAttribution("onAppOpenAttribution", json);
}
