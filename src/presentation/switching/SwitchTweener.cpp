/*
 * Plays a tweener in the chosen direction, or with hardSwitch puts it at that direction's end at
 * once.
 */
#include "presentation/switching/SwitchTweener.h"

#include "engine/object/Fields.h"
#include "presentation/tweens/UITweener.h"

FIELDS(SwitchTweener, tweener, forward, hardSwitch)

void SwitchTweener::Apply(const Component&, bool) {
    if (!tweener) return;
    if (!hardSwitch) tweener->Play(forward);
    else if (forward) tweener->ResetToEnd();
    else tweener->ResetToBeginning();
}
