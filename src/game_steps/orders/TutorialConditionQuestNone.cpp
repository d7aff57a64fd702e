/*
 * Completes at once unless the target character has a premade order, and otherwise tests again
 * when the character numbered npcID reports a change.
 */
#include "game_steps/orders/TutorialConditionQuestNone.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"

FIELDS(TutorialConditionQuestNone, npcID)
CONSTANTS(TutorialConditionQuestNone, Name)

static bool HasPremadeOrder(EntityNPC& npc) {
    // Only the first order counts, and a ComplexID of -1 marks it as not premade.
    const std::vector<SharedOrder> orders = npc.GetTasks();
    return !orders.empty() && orders.front()->ComplexID() != -1;
}

void TutorialConditionQuestNone::Begin() {
    EntityNPC* npc = GetTarget<EntityNPC>();
    if (npc && HasPremadeOrder(*npc)) Listen<&Self::OnQuestChanged>(EntityNPC::OnGlobalQuestChanged);
    else Complete();
}

void TutorialConditionQuestNone::OnQuestChanged(EntityNPC& npc, const SharedOrder&) {
    if (npc.ID() == npcID && !HasPremadeOrder(npc)) Complete();
}
