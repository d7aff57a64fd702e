/*
 * Abandons the root if it is a quest, and completes in the same call either way.
 */
#include "quests/steps/TutorialActionAbandon.h"

#include "engine/object/Fields.h"
#include "quests/lines/QuestActions.h"

FIELDS(TutorialActionAbandon)
CONSTANTS(TutorialActionAbandon, Name)

void TutorialActionAbandon::Begin() {
    if (auto* stage = dynamic_cast<QuestActions*>(Root())) stage->Abandon();
    Complete();
}
