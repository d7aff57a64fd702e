/*
 * Fits a tent template to its footprint and passes the opening animation's event on to the view
 * controller that owns it.
 */
#include "entities/construction/TentPrefabController.h"

#include "engine/object/Fields.h"
#include "entities/construction/TentViewController.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

FIELDS(TentPrefabController, eventReciever)

void TentPrefabController::Init(TentViewController& view, Vector3 footprint) {
    owner = &view;
    SetSize(footprint);
    if (eventReciever) eventReciever->onEvent.AddOnce<&TentPrefabController::OnAnimatorEvent>(this);
}

void TentPrefabController::OnAnimatorEvent(const std::string& name) {
    // Other event names are ignored, as is this one without an owner.
    if (name == "OpenTent" && owner) owner->OnTentOpened();
}
