#pragma once

#include "ui_widgets/bubbles/rules/ItemOrAdsBubble.h"

// Tells that the player can pay for a next step in his rooms. It shows the custom icon. Today's game doesn't use it.
class InteriorBubble : public ItemOrAdsBubble {
    OBJECT(InteriorBubble, ItemOrAdsBubble)
public:
    void Refresh() override;

protected:
    void OnItemChanged(Player&, int, double) override { Refresh(); }

private:
    void CheckStep();

    bool isCheckPosted = false;
};
