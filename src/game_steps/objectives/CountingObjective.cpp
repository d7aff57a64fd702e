/*
 * Counts repetitions towards a goal that the subclass sets, and completes once it is reached.
 */
#include "game_steps/objectives/CountingObjective.h"

#include "engine/object/Fields.h"
#include "game_steps/objectives/ObjectiveParts.h"

FIELDS(CountingObjective)

void CountingObjective::OnObjectiveStart() {
    // The goal may have been reached before this turn, by listening early or from a save.
    if (IsReached()) Complete();
}

bool CountingObjective::Advance() {
    ++Progress;
    OnProgressUpdate();
    if (!IsReached()) return false;
    Complete();
    return true;
}

JsonObject CountingObjective::Serialize() {
    JsonObject json = Base::Serialize();
    json.Set("p", Progress);
    return json;
}

void CountingObjective::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    // The upper bound leaves an int room to count further without overflowing.
    Progress = json.GetWithin("p", 0, 0, ObjectiveParts::MostProgress);
}
