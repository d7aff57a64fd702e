/*
 * Fills an answer button and keeps its look in step with what the player can pay. Init ties the
 * press to ExecuteAndClose and, where there is an agreement group, listens for item changes. Each
 * change repaints the button through ShowVerdict, until the part is disabled or filled anew.
 */
#include "ui_widgets/dialogs/parts/UIDialogButton.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIDialogButton, Button, Text, ItemPanel, ItemIcon, ItemCount, agreement, payable, tooDear)

void UIDialogButton::Init(UIDialog& owner, const Element& record) {
    auto answer = Expect<UIDialog::ButtonDefault>(record);
    dialog = &owner;
    Callback<> onPressed([answer] { answer->Action(); });
    // The same action then waits for a close too. A press still runs it once, because
    // ExecuteAndClose empties that list before closing.
    if (answer->CallOnClose) owner.CallOnClose(onPressed);
    Button->RemoveAllListeners();
    Button->AddListener(owner.ExecuteAndClose(onPressed));
    // Whoever only declines may do so at once.
    if (auto* costly = GetComponent<TapsAfterPause>()) costly->SetEnabled(bool(answer->Action));

    ownPrice = answer->Item;
    // A reused part may still be listening for its last record, even if this time there are no
    // player items to hear.
    heard.Stop();
    if (PlayerItems* items = PlayerItems::Current(); items && agreement)
        heard.To<&UIDialogButton::OnItemsUpdated>(items->ItemsUpdatedEvent);
    ShowVerdict();

    if (Text) Text->SetText(answer->Text);
    ItemPanel->SetActive(bool(answer->Item));
    if (!answer->Item) return;
    ItemIcon->SetSprite(answer->Item.Icon());
    ItemCount->SetText(ToStringShortened(answer->Item.Count()));
}

// Some questions come before there is a player, and cost nothing.
void UIDialogButton::ShowVerdict() {
    if (!agreement) return;
    const bool canPay = dialog->CanPay() && (!ownPrice || PlayerItems::Current()->CanRemoveItem(ownPrice));
    agreement->SetGrey(!canPay);
    if (payable) payable->SetActive(canPay);
    if (tooDear) tooDear->SetActive(!canPay);
}
