/*
 * Completes on the first item update that is a gain, whichever player it belongs to; what is held
 * already doesn't count.
 */
#include "game_steps/progress/TutorialConditionAnyCollected.h"

#include "engine/object/Fields.h"

FIELDS(TutorialConditionAnyCollected)
CONSTANTS(TutorialConditionAnyCollected, Name)

void TutorialConditionAnyCollected::Begin() { Listen<&Self::OnItemUpdated>(PlayerItems::ItemUpdatedEventEndGlobal); }

void TutorialConditionAnyCollected::OnItemUpdated(Player&, int id, double change, SceneObject*, DisplayType, bool) {
    if (change > 0 && id != Item::ExperienceID()) Complete();
}
