/*
 * Mirrors the switch's mode into its animator, on each change and again whenever the object is
 * enabled.
 */
#include "ui_widgets/switches/ToggleSlider.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(ToggleSlider, animator)

void ToggleSlider::RefreshAnimator(int shownMode) {
    if (animator) animator->SetBool("isOn", shownMode == 1);
}

// Hiding has reset the animator.
void ToggleSlider::OnEnable() {
    OnSetMode.AddOnce<&ToggleSlider::RefreshAnimator>(this);
    Refresh();
    OnSetMode(Mode());
}
