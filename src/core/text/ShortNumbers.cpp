/*
 * Shortens numbers for display by the authored rule, or by the default one if there was no asset
 * at the first call.
 */
#include "core/text/ShortNumbers.h"

#include "engine/object/Fields.h"

FIELDS(ShortNumbers, Minimum, Units)

std::string ToStringShortened(double number) {
    static const Ref<ShortNumbers> authored = ShortNumbers::Instance();
    static const ShortNumbers standard;
    return (authored ? *authored : standard).Shorten(number);
}

// Works on the decimal digits: dividing would let a rounding error into them.
std::string ShortNumbers::Shorten(double number) const {
    // Written as a negation so that NaN, which fails the comparison, ends here too.
    if (!(number >= 1)) return "0";
    if (std::isinf(number)) return "???";
    char buffer[std::numeric_limits<double>::max_exponent10 + 2];
    number = std::floor(number);
    std::string_view digits(buffer, std::to_chars(buffer, std::end(buffer), number, std::chars_format::fixed).ptr);
    // 12345 has 5 digits: one group of thousands and 2 whole digits, so "12", then "3", give
    // "12.3K".
    size_t thousands = (digits.size() - 1) / 3, whole = digits.size() - thousands * 3;
    if (number < Minimum || thousands == 0) return std::string(digits);
    if (thousands > Units.size()) return "???";

    std::string_view fraction = digits.substr(whole, 3 - whole);
    // With zeros alone nothing is found, and npos + 1 is 0, so the fraction becomes empty: 100000
    // gives "100K".
    fraction = fraction.substr(0, fraction.find_last_not_of('0') + 1);
    return Format(fraction.empty() ? "{0}{2}" : "{0}.{1}{2}", digits.substr(0, whole), fraction, Units[thousands - 1]);
}
