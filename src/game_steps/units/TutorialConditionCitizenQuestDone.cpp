/*
 * Listens to the order event of each customer that the base has gathered, and completes on the
 * first filled one.
 */
#include "game_steps/units/TutorialConditionCitizenQuestDone.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"

FIELDS(TutorialConditionCitizenQuestDone)
CONSTANTS(TutorialConditionCitizenQuestDone, Name)

void TutorialConditionCitizenQuestDone::Begin() {
    // On false the base has already completed the step.
    if (!FindCustomers()) return;
    for (EntityNPC* npc : customers) Listen<&Self::OnSold>(npc->OnQuestComplete);
}

void TutorialConditionCitizenQuestDone::OnSold(EntityNPC&, const SharedOrder&, bool isComplete) {
    if (isComplete && IsPlaying()) Complete();
}
