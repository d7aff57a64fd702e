#include "game_steps/units/TutorialConditionCitizenQuestDone.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"

FIELDS(TutorialConditionCitizenQuestDone)
CONSTANTS(TutorialConditionCitizenQuestDone, Name)

void TutorialConditionCitizenQuestDone::Begin() {
    if (!FindCustomers()) return;
    for (EntityNPC* npc : customers) npc->OnQuestComplete.AddOnce<&Self::OnSold>(this);
}

void TutorialConditionCitizenQuestDone::End() {
    for (EntityNPC* npc : std::exchange(customers, {}))
        if (npc) npc->OnQuestComplete.Remove<&Self::OnSold>(this);
}

void TutorialConditionCitizenQuestDone::OnSold(EntityNPC&, const SharedOrder&, bool isComplete) {
    if (isComplete && IsPlaying()) Complete();
}
