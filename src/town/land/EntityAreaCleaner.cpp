/*
 * Keeps the cleaner's view busy with randomly drawn idle animations for as long as the view is
 * enabled.
 */
#include "town/land/EntityAreaCleaner.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "town/units/UnitAppearance.h"

FIELDS(EntityAreaCleaner)

void EntityAreaCleaner::OnViewEnable() {
    Base::OnViewEnable();
    unitAppearance = GetViewComponentInChildren<UnitAppearance>();
    StartRoutine(playing, PlayAnimations());
}

void EntityAreaCleaner::OnViewDisable() {
    Base::OnViewDisable();
    playing.Stop();
}

Routine EntityAreaCleaner::PlayAnimations() {
    constexpr int loops = 3;
    while (unitAppearance) {
        unitAppearance->TriggerState(ExList::GetRandom(unitAppearance->IdleAnimationStates()).Hash(), false);
        // Without this frame the time read next could still be that of the old state.
        co_await NextFrame();
        // Three rounds of a 2-second state take 6 seconds before another is drawn.
        for (int i = 0; i < loops && unitAppearance; ++i) co_await Seconds(unitAppearance->CurrentAnimationTime());
    }
}
