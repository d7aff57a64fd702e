/*
 * Passes an area's unlocking event on to a ModeSwitcher. It subscribes on enabling and
 * unsubscribes on disabling; a missing Area or Switcher makes it do nothing.
 */
#include "world/areas/visuals/ModeSwitcherArea.h"

#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"
#include "world/areas/Area.h"

FIELDS(ModeSwitcherArea, Switcher, Area)

void ModeSwitcherArea::OnEnable() {
    if (Area) Area->OnUnlocked.Add<&ModeSwitcherArea::OnUnlock>(this);
}

void ModeSwitcherArea::OnDisable() {
    if (Area) Area->OnUnlocked.Remove<&ModeSwitcherArea::OnUnlock>(this);
}

void ModeSwitcherArea::OnUnlock(bool open) {
    if (Switcher) Switcher->SetMode(open ? 1 : 0);
}
