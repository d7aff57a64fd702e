#pragma once

#include "state/items/PlayerItems.h"
#include "ui_widgets/bubbles/BubbleButton.h"

class ClickerObjectAnimated;

// A present over somebody's head. It takes no taps of its own: its carrier gives the present, and hands over what is
// to be shown of that.
class BubblePresent : public BubbleButton {
    OBJECT(BubblePresent, BubbleButton)
public:
    // The present opens, the gains fly out of it, and the bubble goes.
    void ShowEffect(PlayerItems::EffectStack gains);

    void OnWake() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void OnCollected();
    void PlayStack();

    Ref<ClickerObjectAnimated> container;
    PlayerItems::EffectStack stack;
};
