#pragma once

#include "camera/bubbles/Bubble.h"

// Its template's buttons call "Confirm" and "Cancel". Today's game doesn't use it.
class ConfirmBubble : public Bubble {
    OBJECT(ConfirmBubble, Bubble)
public:
    void Set(Callback<> confirmAction, Callback<> cancelAction);
    void Confirm() { onConfirm(); }
    void Cancel() { onCancel(); }

private:
    Callback<> onConfirm, onCancel;
};
