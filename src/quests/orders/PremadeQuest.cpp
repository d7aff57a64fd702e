/*
 * Saves only the head of a premade order and reads it back through the shared ReadHead, so tasks
 * and rewards stay as the clone has them.
 */
#include "quests/orders/PremadeQuest.h"

#include "engine/object/Fields.h"

FIELDS(PremadeQuest, Level, PreviousQuests, RequiredQuests)

JsonObject PremadeQuest::Serialize() const {
    JsonObject json{{"id", ID}};
    if (OwnerID >= 0) json.Set("ow", OwnerID);
    if (questGiver >= 0) json.Set("g", questGiver);
    json.Set("st", State);
    return json;
}

void PremadeQuest::Deserialize(const JsonObject& json) {
    ReadHead(json);
    // A complex ID has 16 bits for the owner, so a number such as 40000 would not survive there;
    // it becomes -1, no kind.
    if (!std::in_range<int16_t>(OwnerID)) OwnerID = -1;
}
