/*
 * Both kinds of tap end in the same OnTap, which acts first and then plays the sound, if one is
 * set.
 */
#include "ui_widgets/bubbles/BubbleButton.h"

#include "engine/object/Fields.h"
#include "presentation/effects/AudioController.h"

FIELDS(BubbleButton, soundReaction)

void BubbleButton::OnTap() {
    // The way up starts at the parent, because this button is itself an IClickable.
    if (onClick) onClick();
    else Handlers::SendUp<IClickable>(GetObject().Parent(), [](IClickable& carrier) { carrier.OnTap(); });
    if (!soundReaction.empty()) AudioController::Play(soundReaction);
}

BubbleButton* ExBubbleButton::AddOnClick(Bubble* bubble, Callback<> onClick) {
    if (!bubble) return nullptr;
    auto& button = bubble->GetObject().AddComponent<BubbleButton>();
    button.SetOnClick(std::move(onClick));
    return &button;
}
