/*
 * Reads a category's name into its number; null or anything but text leaves it unset.
 */
#include "core/data/DatabaseCategory.h"

#include "engine/object/DataReader.h"

void DatabaseCategory::ReadData(const JsonValue& json, DataReader& reader) {
    value = 0;
    if (json.IsNull() || !reader.Expect(json.IsText(), json, "the name of a category")) return;
    *this = DatabaseCategory(json.AsText());
    OnAuthored(json);
}
