/*
 * Lets callers use the port when no service is set, and passes the service's reports to the main
 * thread.
 */
#include "services/ads/AdMediation.h"

#include "core/time/MainThread.h"

void AdMediation::Start(const std::string& key) {
    if (!Current) return;
    Current->SetSdkKey(key);
    Current->Initialize();
}

std::string AdMediation::NetworkName(const std::string& adUnit) {
    return (Current ? Current->NetworkOf(adUnit) : std::nullopt).value_or(UnknownNetwork);
}

void AdMediation::TellInitialized() {
    MainThread::Run(Callback<>([] { OnInitialized(); }));
}

// The callback owns its copy of adUnit, since it may run after the caller's string is gone.
void AdMediation::Tell(Moment moment, std::string adUnit) {
    MainThread::Run(Callback<>([moment, adUnit = std::move(adUnit)] { OnAd(moment, adUnit); }));
}
