/*
 * Gives a tent its footprint and starts it off as not complete.
 */
#include "entities/construction/tent/TentViewController.h"

#include "engine/object/Fields.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

namespace Tent {

FIELDS(TentViewController, eventReceiver)

void TentViewController::Init(Vector3 footprint) {
    SetSize(footprint);
    IsComplete(false);
}

void TentViewController::Resize() {
    // The default is stored, not just applied, so that Size() returns the footprint in use.
    if (size == Vector3()) size = defaultSize;
    Base::Resize();
}

AnimatorEventReciever* TentViewController::EventReceiver() const { return eventReceiver; }

}
