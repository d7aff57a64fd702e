#include "ui/bars/CounterNumber.h"

#include "core/text/ShortNumbers.h"
#include "engine/system/Math.h"
#include "engine/system/Strings.h"

std::string CounterNumber(double value, bool shortened, bool grouped) {
    if (shortened) return ToStringShortened(value);
    std::string text = ToText(FloorTo<int64_t>(value));
    const int firstDigit = text.starts_with('-');
    // A price of four digits stands without a gap everywhere, so its count does, too.
    if (grouped && int(text.size()) - firstDigit > 4)
        for (int at = int(text.size()) - 3; at > firstDigit; at -= 3) text.insert(size_t(at), "\u00a0");
    return text;
}
