#pragma once

#include "core/data/DataAssetInstance.h"

// Every count and price that the player sees: "9999", "12.3K", "1.5M". Digits are cut, never rounded up, and all
// below 1 is "0".
std::string ToStringShortened(double number);

// The rule of ToStringShortened. Without a file, these values hold.
class ShortNumbers : public DataAssetInstance<ShortNumbers> {
    OBJECT(ShortNumbers, Object)
public:
    std::string Shorten(double number) const;

private:
    double Minimum = 10000;                              // what lies below is shown in full
    std::vector<std::string> Units{"K", "M", "B", "T"};  // for 1000, and each further power of it
};
