/*
 * Keeps the start of the analytics service and its outcome in static members, so that both outlast
 * the component that asked.
 */
#pragma once

#include "engine/scene/Component.h"
#include "services/analytics/AnalyticsPort.h"

// Starts the analytics service, once in a run.
class FirebaseInit : public Component {
    OBJECT(FirebaseInit, Component)
public:
    static DependencyStatus GetDependencyStatus() { return dependencyStatus; }

    void OnStart() override;

private:
    static void OnDependenciesChecked(DependencyStatus status);

    static inline bool initialized = false;
    // Also the value while the check hasn't answered yet.
    static inline DependencyStatus dependencyStatus = DependencyStatus::Unavailable;
};
