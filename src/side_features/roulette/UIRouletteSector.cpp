/*
 * Shows one prize on a sector of the wheel and marks the sector that is selected. It also gives
 * the wheel the sector's middle in world space, from which the angles are measured.
 */
#include "side_features/roulette/UIRouletteSector.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "side_features/roulette/LookDown.h"

FIELDS(LookDown)
FIELDS(UIRouletteSector, icon, lookDownLock, text, mode)

void UIRouletteSector::Init(const Item& item) {
    myItem = item;
    if (!mode) mode = GetComponent<ModeSwitcher>();
    icon->SetSprite(item.Icon());
    text->SetText(ToText(item.Count()));
}

void UIRouletteSector::SetCurrentlySelected(UIRouletteSector* value) {
    // The old one is switched off before the new one is switched on, so selecting the same sector
    // again leaves it on.
    if (UIRouletteSector* previous = std::exchange(currentlySelected, value)) previous->SetMode(Modes::Off);
    if (value) value->SetMode(Modes::On);
}

void UIRouletteSector::SetMode(Modes value) {
    if (!mode) mode = GetComponent<ModeSwitcher>();
    // A sector without a switcher simply shows no mark.
    if (mode) mode->SetMode(value);
}

Vector3 UIRouletteSector::Center() const {
    return GetObject().ToWorld(Vector3(Frame::Of(GetObject()).GetRect().Center(), 0));
}

void UIRouletteSector::UpdateLook() {
    if (lookDownLock) lookDownLock->Look();
}
