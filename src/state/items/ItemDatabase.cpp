/*
 * Turns tag names into bits and lists the kinds by them, keeping each list once built.
 */
#include "state/items/ItemDatabase.h"

#include "engine/object/Fields.h"

FIELDS(ItemDatabase, Tags, basicCurrency, bankCurrency, exp, secondaryCurrency)

ItemTags ItemDatabase::MaskOf(std::string_view tag) const {
    size_t bit = size_t(std::ranges::find(Tags, tag) - Tags.begin());
    // The third tag, at index 2, gives 4; an unknown name lands on Tags.size() and gives 0.
    return bit < std::min<size_t>(Tags.size(), 32) ? int32_t(1u << bit) : 0;
}

const std::vector<ItemData*>& ItemDatabase::GetByTag(ItemTags wanted, ItemTags excluded) const {
    auto [place, isNew] = byTags.try_emplace({wanted, excluded});
    if (isNew)
        for (ItemData* kind : *this)
            if (kind->TagMask.Matches(wanted, excluded)) place->second.push_back(kind);
    return place->second;
}
