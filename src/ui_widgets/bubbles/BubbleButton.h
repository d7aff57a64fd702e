#pragma once

#include "camera/bubbles/Bubble.h"
#include "core/data/SoundId.h"
#include "engine/ui/PointerEvent.h"
#include "world/map/IClickable.h"

// Makes a bubble answer a tap, be it one on the world or, where its canvas has a raycaster, one on the interface.
// The world delivers no taps while something is dragged.
class BubbleButton : public Bubble, public IClickHandler, public IClickable {
    OBJECT(BubbleButton, Bubble)
public:
    // Without an action, the tap goes on to whatever carries the bubble.
    void SetOnClick(Callback<> action) { onClick = std::move(action); }

    void OnPointerClick(PointerEvent&) override { OnTap(); }
    void OnTap() override;

private:
    SoundId soundReaction;

    Callback<> onClick;
};

namespace ExBubbleButton {

// One more button with each call; none without a bubble.
BubbleButton* AddOnClick(Bubble* bubble, Callback<> onClick);

}
