/*
 * Reads a text key from data and reports each non-empty one through OnAuthored.
 */
#include "core/language/StringLocale.h"

#include "engine/object/DataReader.h"

void StringLocale::ReadData(const JsonValue& json, DataReader& reader) {
    if (!reader.Expect(json.IsText() || json.IsNull(), json, "the key of a text")) return;
    tag = json.AsText();
    if (IsAssigned()) OnAuthored(json);
}
