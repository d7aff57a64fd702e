#include "ui/bars/CounterNumber.h"

#include "core/text/ShortNumbers.h"
#include "engine/system/Math.h"
#include "engine/system/Strings.h"

std::string CounterNumber(double value, bool shortened, bool grouped) {
    if (shortened) return ToStringShortened(value);
    std::string text = ToText(FloorTo<int64_t>(value));
    const int firstDigit = text.starts_with('-');
    if (grouped)
        for (int at = int(text.size()) - 3; at > firstDigit; at -= 3) text.insert(size_t(at), "\u00a0");
    return text;
}
