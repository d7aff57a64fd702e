/*
 * Reads a name from data, replacing text and hash together so they stay matched.
 */
#include "core/text/StringHashed.h"

#include "engine/object/DataReader.h"

void StringHashed::ReadData(const JsonValue& json, DataReader& reader) {
    if (reader.Expect(json.IsText() || json.IsNull(), json, "a name")) *this = std::string(json.AsText());
}
