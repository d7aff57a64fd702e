#pragma once

#include "core/data/DatabaseCategory.h"
#include "engine/object/Ref.h"
#include "state/items/ItemTags.h"

namespace Engine {
class Sprite;
}
class ItemData;
class ItemStorage;

// One tab of the storage window: the item kinds that pass any of its filters.
class StorageCategories {
public:
    RECORD(StorageCategories)
    struct Filter {
        RECORD(Filter)
        std::vector<DatabaseCategory> ItemFilter;
        // A kind needs one of the included tags, and none of the excluded.
        ItemTags ItemTagInclude = ~0, ItemTagExclude;
        bool IncludeUntagged = false;

        bool Passes(const ItemData& kind) const;
    };

    std::string Name;
    Ref<Sprite> Icon;

    // Before the questions below.
    void Init();
    bool IsContained(const ItemData& kind) const;
    const std::set<int>& FilteredItems() const { return filteredItems; }
    // The storage accepts at least one of its kinds.
    bool Overlaps(const ItemStorage& storage) const;

private:
    std::vector<Filter> Filters;

    std::set<int> filteredItems;
};
