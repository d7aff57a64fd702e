#include "ui_widgets/dialogs/parts/UIDialogButton.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIDialogButton, Button, Text, ItemPanel, ItemIcon, ItemCount)

void UIDialogButton::Init(UIDialog& dialog, const Element& record) {
    auto answer = Expect<UIDialog::ButtonDefault>(record);
    Callback<> onPressed([answer] { answer->Action(); });
    if (answer->CallOnClose) dialog.CallOnClose(onPressed);
    Button->RemoveAllListeners();
    Button->AddListener(dialog.ExecuteAndClose(onPressed));

    if (Text) Text->SetText(answer->Text);
    ItemPanel->SetActive(bool(answer->Item));
    if (!answer->Item) return;
    ItemIcon->SetSprite(answer->Item.Icon());
    ItemCount->SetText(ToStringShortened(answer->Item.Count()));
}
