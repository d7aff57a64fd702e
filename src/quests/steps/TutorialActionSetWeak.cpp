/*
 * Sets the weak flag through its owner and completes within the same call.
 */
#include "quests/steps/TutorialActionSetWeak.h"

#include "engine/object/Fields.h"

FIELDS(TutorialActionSetWeak, IsWeak)
CONSTANTS(TutorialActionSetWeak, Name)

void TutorialActionSetWeak::Begin() {
    if (Owner()) Owner()->SetIsWeak(IsWeak);
    Complete();
}
