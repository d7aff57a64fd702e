/*
 * Completes at once if the area is open already, and otherwise waits for the unlock event with its
 * index.
 */
#include "game_steps/progress/TutorialConditionAreaUnlocked.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "world/areas/AreaManager.h"

FIELDS(TutorialConditionAreaUnlocked, AreaIndex)
CONSTANTS(TutorialConditionAreaUnlocked, Name)

void TutorialConditionAreaUnlocked::Begin() {
    // Listening alone would miss an area that was opened before the step began.
    if (AreaManager::GetUnlocked(AreaIndex)) Complete();
    else Listen<&Self::OnUnlocked>(Area::OnGlobalUnlocked);
}

// During a visit the areas are the friend's.
void TutorialConditionAreaUnlocked::OnUnlocked(Area& area, bool unlocked) {
    if (unlocked && area.Index() == AreaIndex && Player::IsAtHome()) Complete();
}
