#pragma once

#include "engine/object/Type.h"

// In data and saves "1.10", which is above "1.9".
struct GameVersion {
    int Major = 0, Minor = 0;

    // The first two numbers; what is missing or unreadable is 0.
    static GameVersion Parse(std::string_view text);
    friend std::string ToText(GameVersion version);
    auto operator<=>(const GameVersion&) const = default;

    void ReadData(const JsonValue& json, DataReader& reader);
};
