/*
 * Takes a sound's name from JSON text and announces every name that isn't blank.
 */
#include "core/data/SoundId.h"

#include "engine/object/DataReader.h"

void SoundId::ReadData(const JsonValue& json, DataReader& reader) {
    if (!reader.Expect(json.IsText(), json, "the name of a sound")) return;
    assign(json.AsText());
    if (!Trim(*this).empty()) OnAuthored(json);
}
