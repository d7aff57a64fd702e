#pragma once

#include "engine/object/Enum.h"

namespace Engine {

std::string_view Trim(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);  // of Latin letters
std::vector<std::string_view> Split(std::string_view text, char separator);

// The whole text as a number, blanks around it left out; nothing when it is none or does not fit.
template <class Number> std::optional<Number> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size() || text.empty()) return {};
    return number;
}

// The shortest text that reads back to the same value, whatever the locale.
inline std::string ToText(std::string_view text) { return std::string(text); }
template <class Number>
requires std::is_arithmetic_v<Number> std::string ToText(Number number) {
    if constexpr (std::is_same_v<Number, bool>) return number ? "True" : "False";
    else {
        // Shorter still would be "1e+05", which no player takes for a count.
        if constexpr (std::is_floating_point_v<Number>)
            if (number == std::floor(number) && std::abs(number) < 1e15) return ToText(int64_t(number));
        char digits[32];
        return {digits, std::to_chars(digits, std::end(digits), number).ptr};
    }
}

// Puts values in the place of "{0}", "{1}" …, in one pass; a placeholder without a value stays.
std::string FormatTexts(std::string_view pattern, std::span<const std::string> values);
template <class... Values> std::string Format(std::string_view pattern, const Values&... values) {
    return FormatTexts(pattern, std::array<std::string, sizeof...(Values)>{ToText(values)...});
}

// The program's one hash of names (FNV-1a). It is never saved.
constexpr int32_t NameHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
    return int32_t(hash);
}

// A map by text that is asked with any kind of text.
template <class Value> using NameMap = std::map<std::string, Value, std::less<>>;

// UTF-8 both ways. What is not valid reads as U+FFFD, one byte long.
char32_t NextCharacter(std::string_view text, size_t& position);
void AppendCharacter(std::string& text, char32_t character);

}
