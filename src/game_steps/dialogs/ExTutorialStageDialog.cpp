/*
 * Appends a dialog step filled from the arguments, or a closing step if the text isn't assigned,
 * and returns the new step either way.
 */
#include "game_steps/dialogs/ExTutorialStageDialog.h"

#include "game_steps/dialogs/TutorialStageDialog.h"
#include "game_steps/dialogs/TutorialStageDialogClose.h"
#include "quests/steps/TutorialBranch.h"
#include "state/entities/EntityData.h"

TutorialStage& ExTutorialStageDialog::AddDialog(TutorialBranch& branch, const StringLocale& text, EntityData* speaker,
                                                UITutorialInterface::TutorialPosition position, const Manner& manner) {
    if (!text.IsAssigned()) {
        auto& close = branch.AddStage<TutorialStageDialogClose>();
        // Several scripts share the panel, so a line that came up in this same frame is spared.
        close.Weak = true;
        return close;
    }
    auto& dialog = branch.AddStage<TutorialStageDialog>();
    dialog.SpeakerObject = speaker;
    dialog.Text = text;
    dialog.Position = position;
    dialog.HideNextButton = manner.hideNextButton;
    dialog.DoNotWait = manner.doNotWait;
    return dialog;
}
