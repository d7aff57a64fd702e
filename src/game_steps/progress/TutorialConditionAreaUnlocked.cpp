#include "game_steps/progress/TutorialConditionAreaUnlocked.h"

#include "engine/object/Fields.h"
#include "world/areas/AreaManager.h"

FIELDS(TutorialConditionAreaUnlocked, AreaIndex)
CONSTANTS(TutorialConditionAreaUnlocked, Name)

void TutorialConditionAreaUnlocked::Begin() {
    if (AreaManager::GetUnlocked(AreaIndex)) Complete();
    else Listen<&Self::OnUnlocked>(Area::OnGlobalUnlocked);
}

void TutorialConditionAreaUnlocked::OnUnlocked(Area& area, bool unlocked) {
    if (unlocked && area.Index() == AreaIndex) Complete();
}
