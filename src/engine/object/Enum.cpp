/*
 * Turns authored text into an enumeration's number and back, over a table of names that the caller
 * hands in. One part that can't be read fails the whole text.
 */
#include "engine/object/Enum.h"

#include "engine/system/Strings.h"

namespace Engine {

static std::optional<int64_t> OneValue(EnumNames names, std::string_view text) {
    for (const EnumName& n : names)
        if (n.name == text) return n.value;
    for (const EnumName& n : names)
        if (EqualIgnoringCase(n.name, text)) return n.value;
    return ParseNumber<int64_t>(text);
}

std::optional<int64_t> EnumValue(EnumNames names, std::string_view text) {
    int64_t sum = 0;
    for (std::string_view part : Split(text, '|')) {
        auto value = OneValue(names, Trim(part));
        if (!value) return {};
        // With A = 1 and B = 4, "A | b" gives 1 | 4 = 5.
        sum |= *value;
    }
    return sum;
}

std::string EnumText(EnumNames names, int64_t value) {
    for (const EnumName& n : names)
        if (n.value == value) return std::string(n.name);
    return std::to_string(value);
}

}
