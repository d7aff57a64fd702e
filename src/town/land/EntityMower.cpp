/*
 * Finds the area the mower belongs to and plays working and resting animations there until the
 * area's timer ends. OnViewEnable() settles the state from the area as it stands; after that
 * OnTimerEnd() switches the mower off, and the unlock check of the base class removes it. A tap by
 * the current player selects the area.
 */
#include "town/land/EntityMower.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "town/units/UnitAppearance.h"
#include "world/areas/AreaManager.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityMower, loopCount)

static constexpr std::string_view offState = "off";

void EntityMower::Init() {
    Base::Init();
    auto* map = GetData<ComponentMapObjectData>();
    if (!map) return;
    // Above the vote of the locked area, which silences whatever else stands there.
    map->IsClickableSet(this, true, 5);
    map->OnSelectFirst.Add<&EntityMower::OnSelect>(this);
}

bool EntityMower::OnSelect(bool isCurrentPlayer) {
    if (!isCurrentPlayer || !GetArea()) return false;
    AreaManager::SelectArea(*GetArea());
    return true;
}

// After a load the events of its area may have come before the view.
void EntityMower::OnViewEnable() {
    Base::OnViewEnable();
    if (!GetArea()) SetArea(Area::GetDefaultArea(ID()));
    if (!GetArea()) SetArea(AreaManager::FindArea(Position()));
    const Area* area = GetArea();
    if (area && area->Unlocked()) return Destroy();

    Area::OnTimerEnd.AddOnce<&EntityMower::OnTimerEnd>(this);
    unitAppearence = GetViewComponentInChildren<UnitAppearance>();
    // A finish time without a running timer means that the land is cleared but not yet opened, so
    // it starts switched off.
    if (area && area->UnlockFinishTime() > 0 && !area->IsTimerRunning()) SwitchOff();
    else StartRoutine(working, UpdateAnimations());
}

void EntityMower::OnViewDisable() {
    working.Stop();
    Base::OnViewDisable();
    Area::OnTimerEnd.Remove<&EntityMower::OnTimerEnd>(this);
}

void EntityMower::OnTimerEnd(Area& area) {
    if (!GetArea() || area.Index() != GetArea()->Index()) return;
    Area::OnTimerEnd.Remove<&EntityMower::OnTimerEnd>(this);
    SwitchOff();
}

void EntityMower::SwitchOff() {
    // Stopped first, or the routine would later wake and play a working state over this one.
    working.Stop();
    if (unitAppearence) unitAppearence->TriggerState(offState);
}

Routine EntityMower::UpdateAnimations() {
    while (unitAppearence) {
        unitAppearence->TriggerState(ExList::GetRandom(unitAppearence->IdleAnimationStates()));
        co_await NextFrame();
        if (!unitAppearence) break;
        // A state of 1.5 seconds and a draw of 3 give 4.5 seconds of work; the rest below lasts
        // twice the off state's time.
        co_await Seconds(unitAppearence->CurrentAnimationTime() * float(loopCount.GetRandom()));
        if (!unitAppearence) break;
        unitAppearence->TriggerState(offState);
        co_await NextFrame();
        if (unitAppearence) co_await Seconds(2 * unitAppearence->CurrentAnimationTime());
    }
}
