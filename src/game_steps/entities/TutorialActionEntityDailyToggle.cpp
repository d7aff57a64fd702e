/*
 * Passes IsHidden on as the forced state of those targets that implement IEntityHidden; the others
 * are left out by GetTargets.
 */
#include "game_steps/entities/TutorialActionEntityDailyToggle.h"

#include "engine/object/Fields.h"
#include "state/entities/IEntityHidden.h"

FIELDS(TutorialActionEntityDailyToggle, IsHidden)
CONSTANTS(TutorialActionEntityDailyToggle, Name)

void TutorialActionEntityDailyToggle::Begin() {
    for (IEntityHidden* target : GetTargets<IEntityHidden>()) target->SetForcedHidden(IsHidden);
    Complete();
}
