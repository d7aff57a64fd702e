/*
 * Clears the completion flag of each premade order listed in Data, then completes; without Data it
 * just completes.
 */
#include "game_steps/orders/TutorialActionResetPremades.h"

#include "engine/object/Fields.h"
#include "quests/orders/Tasks.h"

FIELDS(TutorialActionResetPremades, Data)
CONSTANTS(TutorialActionResetPremades, Name)

void TutorialActionResetPremades::Begin() {
    if (Data)
        for (const PremadeQuest& premade : Data->PremadeQuests)
            Tasks::Current()->ResetCompletionFlag(premade.ComplexID());
    Complete();
}
