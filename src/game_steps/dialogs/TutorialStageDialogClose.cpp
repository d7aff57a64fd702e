/*
 * Hides the bubbles, then the panel, and completes only if whatever waited for those lines hasn't
 * moved this script on already.
 */
#include "game_steps/dialogs/TutorialStageDialogClose.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "ui_widgets/guide/BubbleDialog.h"
#include "ui_widgets/guide/UITutorialInterface.h"

FIELDS(TutorialStageDialogClose, Weak, Forced)
CONSTANTS(TutorialStageDialogClose, Name)

void TutorialStageDialogClose::Begin() {
    const uint32_t begun = Phase();
    BubbleDialog::Hide(Forced ? nullptr : Root());
    UITutorialInterface::Hide(Weak && !Forced);
    if (IsStillIn(begun)) Complete();
}
