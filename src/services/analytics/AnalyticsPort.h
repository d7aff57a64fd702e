#pragma once

#include "engine/object/Ref.h"
#include "engine/system/Json.h"

enum class DependencyStatus { Available, Disabled, Outdated, Unavailable };
ENUM(DependencyStatus, Available, Disabled, Outdated, Unavailable)

// The port to the analytics service. Events come also before its dependencies are checked.
class AnalyticsPort {
public:
    // Whoever implements the port puts itself here. Without one, nothing is reported.
    static inline Ref<AnalyticsPort> Current;

    // Names that the service's own reports understand.
    struct Standard {
        static constexpr const char *Purchase = "purchase", *SignUpMethod = "sign_up_method";
        static constexpr const char *Currency = "currency", *Value = "value", *Level = "level";
        static constexpr const char *ContentType = "content_type", *Price = "price";
    };

    // It may answer on any thread.
    virtual void CheckAndFixDependencies(std::function<void(DependencyStatus)> answer) = 0;
    virtual void SetCollectionEnabled(bool enabled) = 0;
    virtual void SetUserProperty(std::string_view name, std::string_view value) = 0;
    // The parameters are texts and numbers.
    virtual void LogEvent(std::string_view name, const JsonObject& parameters) = 0;

protected:
    ~AnalyticsPort() = default;
};
