/*
 * Holds the two actions until a button asks for one; Set replaces both together.
 */
#include "ui_widgets/bubbles/legacy/ConfirmBubble.h"

#include "engine/object/Fields.h"

FIELDS(ConfirmBubble)
METHODS(ConfirmBubble, Confirm, Cancel)

void ConfirmBubble::Set(Callback<> confirmAction, Callback<> cancelAction) {
    onConfirm = std::move(confirmAction);
    onCancel = std::move(cancelAction);
}
