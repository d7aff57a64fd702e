/*
 * Copies the title that UIDialog::Init has already set, and ties the close button to a plain
 * Close, which leaves the cancel action in place to run.
 */
#include "ui_widgets/dialogs/parts/UIDialogBackground.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIDialogBackground, titletext, closeButton)

void UIDialogBackground::Init(UIDialog& dialog, const Element&) {
    titletext->SetText(dialog.TitleText()->GetText());
    closeButton->RemoveAllListeners();
    closeButton->AddListener({&dialog, [&dialog] { dialog.Close(); }});
}
