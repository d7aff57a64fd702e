#pragma once

#include "engine/object/Event.h"
#include "engine/object/Type.h"
#include "engine/system/Strings.h"

// A category of a table: a name in data, a number in the game. No name gives 0 or -1, which both stand for "unset".
class DatabaseCategory {
public:
    constexpr DatabaseCategory(int32_t value = 0) : value(value) {}
    constexpr explicit DatabaseCategory(std::string_view name) : value(NameHash(name)) {
        if (!IsSet()) value = 1;
    }

    constexpr operator int32_t() const { return value; }
    constexpr bool IsSet() const { return value != 0 && value != -1; }

    // A name, or null for none.
    void ReadData(const JsonValue& json, DataReader& reader);
    // For the check of the data: the name, as it stands in its file.
    static inline Event<const JsonValue&> OnAuthored;

private:
    int32_t value;
};
