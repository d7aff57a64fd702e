/*
 * Stores one text under "t" and, while fails is set, throws from saving and loading alike.
 */
#include "state/Notebook.h"

#include "engine/object/Fields.h"

FIELDS(Notebook)

JsonObject Notebook::Serialize() {
    if (fails) throw std::runtime_error("The pen broke");
    sawDateChange = GetPlayer()->IsDateChangedNow();
    return text.empty() ? nullptr : JsonObject{{"t", text}};
}

void Notebook::Deserialize(const JsonObject& json) {
    // Told before fails is read, so a handler can still make this very load fail.
    OnStep(*this);
    if (fails) throw std::runtime_error("A page is torn");
    text = json.Get("t", "");
}
