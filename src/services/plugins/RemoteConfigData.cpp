/*
 * Reads switches from a shared map of texts. The comparison is exact: "True" or "1" gives the
 * fallback.
 */
#include "services/plugins/RemoteConfigData.h"

#include "engine/object/Fields.h"

FIELDS(RemoteConfigData)

bool RemoteConfigData::GetRemoteBool(std::string_view key, bool fallback) {
    auto found = RemoteValues.find(key);
    if (found == RemoteValues.end()) return fallback;
    return found->second == "true" || (found->second != "false" && fallback);
}
