#pragma once

namespace Engine {
class DataReader;
class JsonValue;
}

// A set of the item table's tags, a bit for each; it reads as that number. Data writes "Seed|Crop", or the number.
class ItemTags {
public:
    constexpr ItemTags(int32_t mask = 0) : mask(mask) {}
    constexpr operator int32_t() const { return mask; }

    // It has every one of the wanted tags, of which there is at least one, and none of the excluded.
    constexpr bool Matches(ItemTags wanted, ItemTags excluded = 0) const {
        return wanted != 0 && (mask & wanted) == wanted && (mask & excluded) == 0;
    }

    void ReadData(const JsonValue& json, DataReader& reader);

private:
    int32_t mask;
};
