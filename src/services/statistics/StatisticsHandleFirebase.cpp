/*
 * Translates events into calls on the current analytics port, and drops them when there is none. A
 * plain event goes out with parameters named after the event itself, a payment with the service's
 * standard ones. Separately, a timer set at the start reports the build's variant once, as a user
 * property.
 */
#include "services/statistics/StatisticsHandleFirebase.h"

#include "core/platform/CurrentBundle.h"
#include "core/text/StringUtils.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "services/analytics/AnalyticsPort.h"
#include "services/statistics/StatEvent.h"
#include "services/statistics/StatPurchaseEvent.h"

FIELDS(StatisticsHandleFirebase, separateLevelEvents, logLevelsTill, levelSuffix)

namespace {

// By then the service has been started.
constexpr float buildVariantDelay = 15;

void ReportBuildVariant() {
    const std::string revision = ToText(CurrentBundle::Revision());
    // A revision of a single character tells no variant. Otherwise its last digit does: 120 gives
    // Cut, 121 Low, 122 High and 127 Unknown.
    if (revision.size() <= 1 || !AnalyticsPort::Current) return;
    constexpr std::string_view variants[] = {"Cut", "Low", "High"};
    // A character below '0' wraps round to a huge size_t, so the one comparison with the array's
    // size turns it away too.
    const auto digit = size_t(revision.back() - '0');
    AnalyticsPort::Current->SetUserProperty("build_variant", digit < std::size(variants) ? variants[digit] : "Unknown");
}

JsonObject NamedParameters(std::string_view eventName, int level, std::span<const std::string> values) {
    constexpr std::string_view parameterNames[] = {"value", "source"};
    constexpr size_t named = std::size(parameterNames);
    const std::string prefix = StringUtils::ToLower(eventName);
    JsonObject parameters;
    // For the event Shop with the values 5, map and x, the names are shop_value, shop_source and
    // shop_parameter_0: the numbering begins after the two named ones.
    for (size_t i = 0; i < values.size(); ++i)
        parameters.Set(i < named ? Format("{0}_{1}", prefix, parameterNames[i])
                                 : Format("{0}_parameter_{1}", prefix, i - named),
                       values[i]);
    parameters.Set(prefix + "_level", ToText(level));
    return parameters;
}

}

void StatisticsHandleFirebase::OnStart() { CallTimeout(&ReportBuildVariant, buildVariantDelay); }

void StatisticsHandleFirebase::SetEvent(std::string_view eventName, int level,
                                        std::span<const std::string> parameters) {
    if (StatEvent::EVENT == eventName) {
        if (parameters.empty())
            return Log::Error(
                "StatEvent.EVENT is used to send parameter as an independent event! It requires atleast one parameter!",
                this);
        // The first parameter takes the place of the name: {"boss", "3"} is sent as the event boss
        // with the one value 3. The level check below sees the new name too.
        eventName = parameters.front();
        parameters = parameters.subspan(1);
    }
    AnalyticsPort* service = AnalyticsPort::Current;
    if (!service) return;
    // An event without parameters goes out without the level as well, since NamedParameters is
    // what adds it.
    service->LogEvent(eventName, parameters.empty() ? JsonObject() : NamedParameters(eventName, level, parameters));
    if (separateLevelEvents && StatEvent::LEVEL == eventName && level <= logLevelsTill)
        service->LogEvent(Format("{0}_{1}", levelSuffix, level), JsonObject());
}

void StatisticsHandleFirebase::SetEventPayment(std::string_view eventName, int level, std::string_view type,
                                               float price) {
    using Standard = AnalyticsPort::Standard;
    AnalyticsPort* service = AnalyticsPort::Current;
    if (!service) return;
    // These two payments carry the type as their currency, and the level. Of them only inapp_valid
    // takes the service's standard name.
    const bool purchase = StatPurchaseEvent::inapp_valid == eventName;
    if (purchase || StatPurchaseEvent::ad_reward == eventName)
        service->LogEvent(purchase ? Standard::Purchase : eventName,
                          {{Standard::Currency, type}, {Standard::Value, price}, {Standard::Level, level}});
    else service->LogEvent(eventName, {{Standard::ContentType, type}, {Standard::Price, price}});
}
