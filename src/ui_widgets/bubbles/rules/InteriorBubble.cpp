/*
 * Shows the custom icon while a step in the interior can be paid for, and gathers a burst of item
 * changes into one delayed check.
 */
#include "ui_widgets/bubbles/rules/InteriorBubble.h"

#include "core/time/Delay.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "side_features/interiors/InteriorController.h"

FIELDS(InteriorBubble)

void InteriorBubble::Refresh() {
    if (!IsAllowed()) return ShowIcon(nullptr);
    if (std::exchange(isCheckPosted, true)) return;  // a harvest changes many items in one frame
    Delay::Call({this, [this] { CheckStep(); }});
}

void InteriorBubble::CheckStep() {
    // Cleared first, so that the next change can post a check again.
    isCheckPosted = false;
    ShowIcon(InteriorController::CanAffordStep() ? customIcon.Get() : nullptr);
}
