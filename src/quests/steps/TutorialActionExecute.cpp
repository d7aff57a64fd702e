#include "quests/steps/TutorialActionExecute.h"

#include "engine/object/Fields.h"

FIELDS(TutorialActionExecute)

void TutorialActionExecute::Begin() {
    uint32_t begun = Phase();
    Action();
    // An action that has jumped back has ended this step and cleared its mark: it is to be played again.
    if (Phase() == begun) Complete();
}
