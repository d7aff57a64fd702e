/*
 * Finds the hint for an item kind: the first row of the wanted type that matches supplies the
 * text, and the entry the kind comes from supplies the second name and, if it has one, the icon.
 */
#include "state/items/ItemDescription.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(ItemDescription::Row, type, text, icon)
FIELDS(ItemDescription, Descriptions)

static const DatabaseEntry* ParentOf(const ItemData& kind) {
    const DatabaseEntry* first = nullptr;
    // Each subscriber is called, but once one has given an entry, later answers are ignored.
    ItemDescription::GetParentEntry.ForEach([&](const DatabaseEntry* entry) { first = first ? first : entry; },
                                            kind.id);
    return first;
}

ExItemDescription::Description ExItemDescription::GetDecription(const ItemData* kind, ItemDescription::Type type) {
    const ItemDescription* settings = ItemDescription::Instance();
    if (!settings) return {};
    for (const ItemDescription::Row& row : settings->Descriptions) {
        if (row.type != type || !row.Matches(kind)) continue;
        const DatabaseEntry* parent = ParentOf(*kind);
        return {row.text.Get(Language::Get(kind->Name()), parent ? Language::Get(parent->Name()) : ""),
                parent && parent->icon ? parent->icon : row.icon};
    }
    return {};
}
