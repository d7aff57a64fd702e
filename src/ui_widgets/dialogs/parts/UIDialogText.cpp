/*
 * Puts a label's text into the part, and throws for a record that is no label.
 */
#include "ui_widgets/dialogs/parts/UIDialogText.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIDialogText, Text)

void UIDialogText::Init(UIDialog&, const Element& record) { Text->SetText(Expect<UIDialog::Label>(record)->Text); }
