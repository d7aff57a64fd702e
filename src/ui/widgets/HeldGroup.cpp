/*
 * Recomputes the grey state whenever the input restrictions change, and on enabling, since changes
 * made while it was disabled went unheard. Grey needs both an interface restriction and a blocked
 * click on this object.
 */
#include "ui/widgets/HeldGroup.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"

FIELDS(HeldGroup)

void HeldGroup::OnEnable() {
    Base::OnEnable();
    InputRestrictions::OnUpdateRestrictions.AddOnce<&HeldGroup::Refresh>(this);
    Refresh();
}

void HeldGroup::OnDisable() {
    InputRestrictions::OnUpdateRestrictions.Remove<&HeldGroup::Refresh>(this);
    Base::OnDisable();
}

void HeldGroup::Refresh() {
    SetGrey(InputRestrictions::IsRestricted(InputRestrictions::Restrictions::UI) &&
            InputRestrictions::CheckUIClickBlocked(&GetObject(), true));
}
