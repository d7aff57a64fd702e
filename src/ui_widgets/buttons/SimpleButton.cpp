/*
 * Ties one action to a button and unties it on Deinit.
 */
#include "ui_widgets/buttons/SimpleButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"

FIELDS(SimpleButton, button)

void SimpleButton::Listen(Callback<> onClick) {
    if (!button) button = GetComponent<Button>();
    if (!button) return;
    // Without this, an entry set up twice would run both actions on one tap.
    button->RemoveAllListeners();
    button->AddListener(std::move(onClick));
}

void SimpleButton::Deinit() {
    if (button) button->RemoveAllListeners();
    GUIItem::Deinit();
}
