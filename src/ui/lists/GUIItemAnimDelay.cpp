/*
 * Stops an entry's animators, waits for a time taken from the entry's index, and lets them run.
 * WaitForTurn is static so that other entries can share the same timing.
 */
#include "ui/lists/GUIItemAnimDelay.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "ui/lists/GUIItem.h"

FIELDS(GUIItemAnimDelay, Owner, Animators)

float GUIItemAnimDelay::GetDelayForIndex(int index) {
    constexpr float firstStep = 0.12f, stepChange = -0.02f;
    const float i = float(index);
    // Index 3 gives -0.09 + 0.36 = 0.27 seconds, index 6 gives 0.36, and index 12 gives 0. Beyond
    // that the result is negative.
    return i * stepChange * i * 0.5f + i * firstStep;
}

Routine GUIItemAnimDelay::WaitForTurn(Ref<GUIItem> entry) {
    // The list shows an entry first, and then gives it its index.
    co_await NextFrame();
    // The entry is tested after the frame has passed; without one, index 0 means no delay.
    co_await Seconds(GetDelayForIndex(entry ? entry->index : 0));
}

void GUIItemAnimDelay::OnLoaded() {
    if (!Owner) Owner = GetObject().GetComponentAbove<GUIItem>();
    if (Animators.empty())
        for (Animator* animator : GetObject().GetComponentsBelow<Animator>(true)) Animators.push_back(animator);
}

Routine GUIItemAnimDelay::Appear() {
    SetSpeed(0);
    co_await WaitForTurn(Owner);
    SetSpeed(1);
}

void GUIItemAnimDelay::SetSpeed(float speed) {
    for (Animator* animator : Animators)
        if (animator) animator->SetSpeed(speed);
}
