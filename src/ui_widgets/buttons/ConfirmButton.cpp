/*
 * Lets Button handle a click, then hides the floating text and goes back to the Normal mode.
 * OnEnable looks up the switcher and the animator before Reset needs them.
 */
#include "ui_widgets/buttons/ConfirmButton.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(ConfirmButton, modeSwitcher, animator, lockMinTime)

void ConfirmButton::SetMode(Modes value) {
    mode = value;
    if (modeSwitcher) modeSwitcher->SetMode(value);
}

void ConfirmButton::Reset() {
    SetMode(Modes::Normal);
    if (animator) animator->SetBool("isWait", false);
}

void ConfirmButton::OnPointerClick(PointerEvent& event) {
    if (lockMinTime) return;
    // Button goes first, so a Wait mode set during the click is undone by Reset.
    Button::OnPointerClick(event);
    SoaringText::Hide();
    Reset();
}

void ConfirmButton::OnEnable() {
    Button::OnEnable();
    if (!modeSwitcher) modeSwitcher = GetComponent<ModeSwitcher>();
    if (!animator) animator = GetComponent<Animator>();
    Reset();
}
