/*
 * Each late frame, puts the marker on the current window's target if that is a field, and hides it
 * without an open window or during a drag that has collected.
 */
#include "windows/recipes/FieldMarker.h"

#include "engine/object/Fields.h"
#include "entities/producers/EntityFarm.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(FieldMarker, marker)

void FieldMarker::OnLateFrame() {
    const UIFeedBase* window = UIFeedBase::CurrentFeedWindow();
    const bool waits = window && window->IsOpened() && !(window->IsDragging() && window->IsCollected());
    const auto* field = waits ? dynamic_cast<const EntityFarm*>(window->Target()) : nullptr;
    if (field) marker->SetPosition(field->Position());
    marker->SetActive(field);
}
