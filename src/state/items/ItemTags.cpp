/*
 * Reads a tag set from data, as a number or as names joined by '|'; an unknown name is reported
 * and adds no bit.
 */
#include "state/items/ItemTags.h"

#include "engine/object/Codec.h"
#include "state/items/ItemDatabase.h"

void ItemTags::ReadData(const JsonValue& json, DataReader& reader) {
    if (!json.IsText()) return ReadInto(mask, json, reader);
    mask = 0;
    for (std::string_view name : Split(json.AsText(), '|')) {
        ItemTags tag = ItemDatabase::Instance().MaskOf(Trim(name));
        if (tag == 0 && !Trim(name).empty()) reader.Error(json, Format("There is no item tag \"{0}\"", Trim(name)));
        mask |= tag;
    }
}
