#pragma once

#include "engine/system/Strings.h"

// One profile as it is stored: a few facts about it, and the JSON text of each section under its short name.
using ProfileDictionary = NameMap<std::string>;

namespace ProfileKey {
inline const std::string Level = "lvl", PlayTime = "time", LastSave = "last", Device = "imei", Session = "sno",
                         Version = "ver", Format = "zip";
}

// Empty when the key is missing.
inline std::string_view ProfileText(const ProfileDictionary& profile, std::string_view key) {
    auto found = profile.find(key);
    return found == profile.end() ? std::string_view() : found->second;
}
