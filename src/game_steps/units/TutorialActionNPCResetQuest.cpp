/*
 * Takes the order from each character among the targets, then completes.
 */
#include "game_steps/units/TutorialActionNPCResetQuest.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"

FIELDS(TutorialActionNPCResetQuest)
CONSTANTS(TutorialActionNPCResetQuest, Name)

void TutorialActionNPCResetQuest::Begin() {
    // The copy keeps the loop valid if GiveQuest leads to a change of the targets.
    for (EntityBase* entity : TargetList(Targets()))
        if (auto* npc = dynamic_cast<EntityNPC*>(entity)) npc->GiveQuest(nullptr);
    Complete();
}
