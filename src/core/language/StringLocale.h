#pragma once

#include "core/language/Language.h"
#include "engine/object/Event.h"
#include "engine/object/Type.h"

// A text key. In data it is the key itself, and the check of the data looks for it in every language.
struct StringLocale {
    std::string tag;

    StringLocale() = default;
    StringLocale(const char* key) : tag(key) {}
    StringLocale(std::string key) : tag(std::move(key)) {}

    bool IsAssigned() const { return !tag.empty(); }
    std::string Text() const { return Language::Get(tag); }
    template <class... Values> std::string Get(const Values&... values) const { return Language::Get(tag, values...); }
    operator std::string() const { return Text(); }
    friend std::string ToText(const std::same_as<StringLocale> auto& key) { return key.Text(); }
    bool operator==(const StringLocale&) const = default;

    void ReadData(const JsonValue& json, DataReader& reader);
    // For the check of the data: the key, as it stands in its file.
    static inline Event<const JsonValue&> OnAuthored;
};
