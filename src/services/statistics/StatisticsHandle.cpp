/*
 * Keeps two lists of event names, plain and purchase, and treats them as one set, both when it
 * joins them and when it looks a name up.
 */
#include "services/statistics/StatisticsHandle.h"

#include "engine/object/Fields.h"

FIELDS(StatisticsHandle, supportedTags, supportedPurchaseTags)

std::vector<std::string> StatisticsHandle::GetAllSupportedTags() const {
    std::vector<std::string> tags = supportedTags;
    tags.insert(tags.end(), supportedPurchaseTags.begin(), supportedPurchaseTags.end());
    return tags;
}

bool StatisticsHandle::IsTagSupported(std::string_view eventName) const {
    return std::ranges::count(supportedTags, eventName) || std::ranges::count(supportedPurchaseTags, eventName);
}
