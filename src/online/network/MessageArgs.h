#pragma once

#include "engine/object/Enum.h"

// The names are those of the form's fields, and the order is that of the signed text.
enum class StoreParamName : uint8_t {
    NONE,
    userID,
    MODE,
    FOLDER,
    Bundle,
    Platform,
    AppVersion,
    URL,
    Level,
    EntityID,
    FriendID,
    Data
};
ENUM(StoreParamName, NONE, userID, MODE, FOLDER, Bundle, Platform, AppVersion, URL, Level, EntityID, FriendID, Data)

// The fields of one request to the older profile server, in the order in which they were first set.
// An entry may be there without a value.
class MessageArgs {
public:
    using Value = std::optional<std::string>;
    using Entry = std::pair<StoreParamName, Value>;

    bool Has(StoreParamName name) const { return std::ranges::count(entries, name, &Entry::first) > 0; }
    // Adds the entry when it is missing.
    Value& operator[](StoreParamName name) {
        auto found = std::ranges::find(entries, name, &Entry::first);
        return (found == entries.end() ? entries.emplace_back(name, Value()) : *found).second;
    }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::vector<Entry> entries;
};
