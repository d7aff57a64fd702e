/*
 * Resolves a class name from JSON; null or empty text means no class, without asking the reader.
 */
#include "core/data/TypeSerialized.h"

#include "engine/object/DataReader.h"

void TypeSerialized::ReadData(const JsonValue& json, DataReader& reader) {
    name = json.AsText();
    bool isNone = json.IsNull() || (json.IsText() && name.empty());
    type = isNone ? nullptr : reader.ReadClass(json, "Object");
}
