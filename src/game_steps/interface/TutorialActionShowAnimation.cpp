/*
 * Plays a training animation with input limited to the window's OK button, and completes when the
 * window closes, or at once when it is missing or didn't open.
 */
#include "game_steps/interface/TutorialActionShowAnimation.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"

FIELDS(TutorialActionShowAnimation, typeAnim, CanSkip)
CONSTANTS(TutorialActionShowAnimation, Name)

void TutorialActionShowAnimation::Begin() {
    const uint32_t begun = Phase();
    auto* window = WindowBase::FindElement<UITraningAnimation>();
    if (window) {
        InputRestrictions::Allow(this, InputRestrictions::Restrictions::None, window->OkButton->GetObject());
        window->PlayAnim(typeAnim, CanSkip);
    }
    if (!IsStillIn(begun)) return;
    // One that was refused would never close.
    if (window && window->IsOpened()) Listen<&Self::OnClosed>(window->OnThisClosed);
    else Complete();
}

// Uses the same key as the start, this step, without which the limit would outlast it.
void TutorialActionShowAnimation::End() { InputRestrictions::Disallow(this); }
