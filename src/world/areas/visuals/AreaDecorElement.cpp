/*
 * Switches its object on or off by the state of the areas in Dependencies. OnWake ties Check to
 * the events of these areas and to the player's level. Check has IsConditionMet judge the mode by
 * its absolute value, and turns the answer round for a negative one.
 */
#include "world/areas/visuals/AreaDecorElement.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "world/areas/Area.h"

FIELDS(AreaDecorElement, Dependencies, Mode)

void AreaDecorElement::OnWake() {
    for (Area* area : Dependencies | std::views::reverse) {
        if (!area) continue;
        area->OnUnlocked.Add<&AreaDecorElement::Check>(this);
        area->OnTimerStatus.Add<&AreaDecorElement::Check>(this);
    }
    Player::OnLevelUp.Add<&AreaDecorElement::Check>(this);
}

// HideAlways is -2: its absolute value is ShowAlways, which is true, and true != true switches the
// object off.
void AreaDecorElement::Check() { GetObject().SetActive(IsConditionMet() != (int(Mode) < 0)); }

bool AreaDecorElement::IsConditionMet() const {
    switch (ShowMode(std::abs(int(Mode)))) {
    case ShowMode::ShowWhenOpenable:
    case ShowMode::ShowWhenAnyOpenable: return CheckVisible(&Area::EnabledForOpen, true);
    case ShowMode::ShowWhenAllOpenable: return CheckVisible(&Area::EnabledForOpen, false);
    case ShowMode::ShowWhenAnyClosed: return !CheckVisible(&Area::Unlocked, false);
    case ShowMode::ShowWhenAllSameUnlockedState:
        // All open or none open. Without areas the first half is already true.
        return CheckVisible(&Area::Unlocked, false) || !CheckVisible(&Area::Unlocked, true);
    case ShowMode::ShowAlways: return true;
    default: return !CheckVisible(&Area::Unlocked, true);
    }
}

// The first area that settles the question ends the loop: one that passes for any, one that fails
// for all. Without areas, any gives false and all gives true.
bool AreaDecorElement::CheckVisible(const std::function<bool(const Area&)>& condition, bool any) const {
    for (const Area* area : Dependencies | std::views::reverse)
        if (area && condition(*area) == any) return any;
    return !any;
}
