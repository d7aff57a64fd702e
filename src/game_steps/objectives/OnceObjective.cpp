/*
 * Saves a done flag under the subclass's key, and completes at the start of the turn if it is
 * already set.
 */
#include "game_steps/objectives/OnceObjective.h"

#include "engine/object/Fields.h"

FIELDS(OnceObjective)

void OnceObjective::OnObjectiveStart() {
    if (isComplete) Complete();
}

JsonObject OnceObjective::Serialize() {
    JsonObject json = Base::Serialize();
    json.Set(key, isComplete);
    return json;
}

void OnceObjective::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    isComplete = json.Get(key, false);
}
