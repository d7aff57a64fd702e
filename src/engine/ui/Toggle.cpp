/*
 * Keeps one flag and shows one of two objects for it; an exclusive toggle that goes on first turns
 * off its exclusive siblings, whose OnChanged runs before its own.
 */
#include "engine/ui/Toggle.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Toggle, on, exclusive, whenOn, whenOff)

void Toggle::SetOn(bool value) {
    if (on == value) return;
    SetOnSilently(value);
    OnChanged(value);
}

void Toggle::SetOnSilently(bool value) {
    on = value;
    if (whenOn) whenOn->SetActive(on);
    if (whenOff) whenOff->SetActive(!on);
    if (on && exclusive) SwitchOffSiblings();
}

void Toggle::SwitchOffSiblings() {
    if (!GetObject().Parent()) return;
    // Goes over a copy, since a handler of OnChanged could change the children meanwhile.
    for (SceneObject* sibling : std::vector(GetObject().Parent()->Children()))
        if (auto* other = sibling->GetComponent<Toggle>(); other && other != this && other->exclusive)
            other->SetOn(false);
}

void Toggle::Click() {
    if (IsInteractable()) SetOn(exclusive || !on);
    Button::Click();
}

void Toggle::OnEnable() {
    Button::OnEnable();
    SetOnSilently(on);
}

}
