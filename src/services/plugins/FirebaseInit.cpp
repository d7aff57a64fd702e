/*
 * Asks the analytics service to check its dependencies, and once they are available switches
 * collection on and sets the sign-up method. The answer goes through Delay before it touches the
 * static state.
 */
#include "services/plugins/FirebaseInit.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(FirebaseInit)

void FirebaseInit::OnStart() {
    if (initialized || !AnalyticsPort::Current) return;
    Log::Info("Firebase Initialization Start");
    // Set before the answer comes, so a component that starts meanwhile doesn't ask again. A check
    // that fails isn't repeated either.
    initialized = true;
    AnalyticsPort::Current->CheckAndFixDependencies(
        [](DependencyStatus status) { Delay::Call(Callback<>([status] { OnDependenciesChecked(status); })); });
}

void FirebaseInit::OnDependenciesChecked(DependencyStatus status) {
    dependencyStatus = status;
    if (status != DependencyStatus::Available)
        return Log::Error(Format("Could not resolve all Firebase dependencies: {0}", status));
    AnalyticsPort* service = AnalyticsPort::Current;
    if (!service) return;
    Log::Info("Firebase Initialization Phase 2");
    service->SetCollectionEnabled(true);
    service->SetUserProperty(AnalyticsPort::Standard::SignUpMethod, "Google");
}
