/*
 * Sorts item kinds into a tab by their category and tag bits. Init runs the filters once over the
 * whole item table and keeps the ids that pass; Overlaps and FilteredItems then work on that set
 * alone, which is empty until Init has run.
 */
#include "windows/storage/StorageCategories.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/items/ItemDatabase.h"
#include "state/items/ItemStorage.h"

FIELDS(StorageCategories::Filter, ItemFilter, ItemTagInclude, ItemTagExclude, IncludeUntagged)
FIELDS(StorageCategories, Name, Icon, Filters)

bool StorageCategories::Filter::Passes(const ItemData& kind) const {
    if (std::ranges::find(ItemFilter, kind.Category()) == ItemFilter.end()) return false;
    // Without tags the masks are not consulted; this flag alone decides.
    if (kind.TagMask == 0) return IncludeUntagged;
    return (kind.TagMask & ItemTagInclude) != 0 && (kind.TagMask & ItemTagExclude) == 0;
}

void StorageCategories::Init() {
    const ItemDatabase& table = ItemDatabase::Instance();
    // With 3 tags the mask is (1 << 3) - 1 = 7, so an include mask of ~0 shrinks to the bits 0 to
    // 2.
    const auto knownTags = int32_t((uint64_t(1) << table.Tags.size()) - 1);  // shifted wide: there may be all 32
    for (Filter& filter : Filters) {
        filter.ItemTagInclude = filter.ItemTagInclude & knownTags;
        filter.ItemTagExclude = filter.ItemTagExclude & knownTags;
    }
    // After the masks are trimmed, since IsContained reads them.
    for (const ItemData* kind : table)
        if (IsContained(*kind)) filteredItems.insert(kind->id);
}

bool StorageCategories::IsContained(const ItemData& kind) const {
    return std::ranges::any_of(Filters, [&](const Filter& filter) { return filter.Passes(kind); });
}

bool StorageCategories::Overlaps(const ItemStorage& storage) const {
    return std::ranges::any_of(filteredItems, [&](int id) { return storage.FilteredItems().contains(id); });
}
