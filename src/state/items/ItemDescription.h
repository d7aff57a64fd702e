#pragma once

#include "core/data/DataAssetInstance.h"
#include "core/language/StringLocale.h"
#include "state/items/ItemTagFilter.h"

class DatabaseEntry;
namespace Engine {
class Sprite;
}

// What a hint says about an item kind, chosen by its tags.
class ItemDescription : public DataAssetInstance<ItemDescription> {
    OBJECT(ItemDescription, Object)
public:
    enum class Type { info };

    struct Row : ItemTagFilter {
        RECORD(Row, ItemTagFilter)
        ItemDescription::Type type = Type::info;
        StringLocale text;  // {0} is the kind's name, {1} that of where it comes from
        Ref<Sprite> icon;   // unless that has one
    };

    // Where the kind with that id comes from; the first answer counts.
    static inline Hook<const DatabaseEntry*(int)> GetParentEntry;

    std::vector<Row> Descriptions;
};
ENUM(ItemDescription::Type, info)

namespace ExItemDescription {

struct Description {
    std::string text;
    Sprite* icon = nullptr;
};
// By the first row that matches; empty without one.
Description GetDecription(const ItemData* kind, ItemDescription::Type type = ItemDescription::Type::info);

}
