/*
 * Sets its own alpha to 0 while the map refuses taps on the bubble above it, and to 1 otherwise,
 * also where there is no bubble. It looks again with each update of the restrictions, and a frame
 * after being enabled.
 */
#include "ui_widgets/bubbles/HeldBubble.h"

#include "camera/InputRestrictions.h"
#include "camera/bubbles/Bubble.h"
#include "engine/object/Fields.h"
#include "world/map/Map.h"

FIELDS(HeldBubble)

void HeldBubble::OnEnable() {
    Base::OnEnable();
    InputRestrictions::OnUpdateRestrictions.AddOnce<&HeldBubble::Refresh>(this);
    StartRoutine(RefreshLater());
}

void HeldBubble::OnDisable() {
    InputRestrictions::OnUpdateRestrictions.Remove<&HeldBubble::Refresh>(this);
    Base::OnDisable();
}

// A bubble gets its button only when it has appeared.
Routine HeldBubble::RefreshLater() {
    co_await NextFrame();
    Refresh();
}

void HeldBubble::Refresh() {
    const Bubble* bubble = GetObject().GetComponentAbove<Bubble>();
    SetAlpha(bubble && Map::IsTapRefused(bubble->GetObject()) ? 0 : 1);
}
