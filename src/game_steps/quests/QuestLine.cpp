/*
 * Fills one row of the quest window from an objective. Init can run again on the same row, so it
 * sets each part anew and drops old button listeners before adding its own.
 */
#include "game_steps/quests/QuestLine.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(QuestLine, itemImage, itemDescription, itemProgress, infoButton, hintButton, okImage, divider)

void QuestLine::Init(const QuestActions::Objective& objective) {
    Init();
    itemImage->SetSprite(objective.Icon());
    itemDescription->SetText(objective.Text);
    // A goal of 1 needs no figures, as the done mark tells as much.
    itemProgress->GetObject().SetActive(objective.MaxProgress > 1);
    itemProgress->SetText(Format("{0} / {1}", objective.Progress, objective.MaxProgress));
    // With a goal of 5, progress of 5 or 6 takes the good colour and 4 the standard one.
    ExtendedChangeColor(objective.MaxProgress <= objective.Progress ? GoodColor() : StandartColor(), itemProgress);

    const bool done = objective.IsComplete();
    okImage->GetObject().SetActive(done);
    infoButton->GetObject().SetActive(!done);
    // Without this, a row filled twice would also show the place of its earlier objective.
    infoButton->RemoveAllListeners();
    if (!done)
        infoButton->AddListener({this, [objective] {
                                     // Open windows would stand over what the player is about to
                                     // be shown.
                                     GUIManager::CloseAllWindows();
                                     objective.Show();
                                 }});
    hintButton->SetEnabled(!objective.Hint.empty());
    hintButton->RemoveAllListeners();
    hintButton->AddListener({this, [this, hint = objective.Hint] {
                                 if (UIItemHint* bubble = UIItemHint::Find())
                                     bubble->Init("", hint, nullptr, &itemImage->GetObject());
                             }});
    // Each row starts with its divider; whoever fills the list takes it off the last.
    SetActiveDivider(true);
}

void QuestLine::SetActiveDivider(bool active) {
    if (divider) divider->SetActive(active);
}
