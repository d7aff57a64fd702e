/*
 * Keeps no flag of its own: whether the check image is active is the value, which a tap flips and
 * then passes to OnChange.
 */
#include "ui_widgets/buttons/CheckBoxButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(CheckBoxButton, checkImage)

bool CheckBoxButton::Active() const { return checkImage->GetObject().IsActive(); }
void CheckBoxButton::SetActive(bool value) { checkImage->GetObject().SetActive(value); }

void CheckBoxButton::OnPointerClick(PointerEvent&) {
    SetActive(!Active());
    OnChange(Active());
}
