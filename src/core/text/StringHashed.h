#pragma once

#include "engine/object/Type.h"
#include "engine/system/Strings.h"

// The name of an animator's state or parameter, with its hash. In data it is the name.
class StringHashed {
public:
    StringHashed(std::string text = {}) : text(std::move(text)), hash(NameHash(this->text)) {}
    StringHashed(const char* text) : StringHashed(std::string(text)) {}

    const std::string& Text() const { return text; }
    operator std::string_view() const { return text; }
    int32_t Hash() const { return hash; }
    bool IsDefined() const { return !text.empty(); }
    bool operator==(const StringHashed&) const = default;

    void ReadData(const JsonValue& json, DataReader& reader);

private:
    std::string text;
    int32_t hash;
};
