#include "game_steps/orders/TutorialConditionQuestNone.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"

FIELDS(TutorialConditionQuestNone, npcID)
CONSTANTS(TutorialConditionQuestNone, Name)

static bool HasPremadeOrder(EntityNPC& npc) {
    const std::vector<SharedOrder> orders = npc.GetTasks();
    return !orders.empty() && orders.front()->ComplexID() != -1;
}

void TutorialConditionQuestNone::Begin() {
    EntityNPC* npc = GetTarget<EntityNPC>();
    if (npc && HasPremadeOrder(*npc)) EntityNPC::OnGlobalQuestChanged.AddOnce<&Self::OnQuestChanged>(this);
    else Complete();
}

void TutorialConditionQuestNone::End() { EntityNPC::OnGlobalQuestChanged.Remove<&Self::OnQuestChanged>(this); }

void TutorialConditionQuestNone::OnQuestChanged(EntityNPC& npc, const SharedOrder&) {
    if (IsPlaying() && npc.ID() == npcID && !HasPremadeOrder(npc)) Complete();
}
