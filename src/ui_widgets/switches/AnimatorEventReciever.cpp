/*
 * Raises a named event for its own listeners first and then passes it on to the linked receivers
 * in order, skipping empty links.
 */
#include "ui_widgets/switches/AnimatorEventReciever.h"

#include "engine/object/Fields.h"

FIELDS(AnimatorEventReciever, passTo)
METHODS(AnimatorEventReciever, MakeEvent)

void AnimatorEventReciever::MakeEvent(const std::string& eventName) {
    onEvent(eventName);
    for (size_t i = 0; i < passTo.size(); ++i)
        if (passTo[i]) passTo[i]->MakeEvent(eventName);
}
