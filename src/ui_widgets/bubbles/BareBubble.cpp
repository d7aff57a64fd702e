/*
 * While enabled, it listens for the transfer of clicks and can replace the tapped object before
 * the tap is delivered.
 */
#include "ui_widgets/bubbles/BareBubble.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "world/map/Map.h"

FIELDS(BareBubble)

void BareBubble::OnEnable() { InputRestrictions::ClickTransfer.AddOnce<&BareBubble::PassTapOn>(this); }
void BareBubble::OnDisable() { InputRestrictions::ClickTransfer.Remove<&BareBubble::PassTapOn>(this); }

void BareBubble::PassTapOn(SceneObject*& tapped, bool) {
    if (tapped != &GetObject()) return;
    std::vector<SceneObject*> behind;
    Map::GetScreenPointObjects(behind);
    // Only the front object is tried; if it refuses clicks, the tap stays with the bubble.
    if (!behind.empty() && InputRestrictions::IsClickAllowed(*behind.front())) tapped = behind.front();
}
