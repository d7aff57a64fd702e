/*
 * While enabled, hears every click the event system reports and passes on those that hit exactly
 * its own object.
 */
#include "game_steps/taps/UIClickTrigger.h"

#include "engine/object/Fields.h"
#include "engine/ui/EventSystem.h"

FIELDS(UIClickTrigger)

void UIClickTrigger::OnEnable() { EventSystem::OnClick.AddOnce<&UIClickTrigger::OnAnyClick>(this); }
void UIClickTrigger::OnDisable() { EventSystem::OnClick.Remove<&UIClickTrigger::OnAnyClick>(this); }

void UIClickTrigger::OnAnyClick(const SceneObject& clicked) {
    if (&clicked == &GetObject()) OnClick();
}
