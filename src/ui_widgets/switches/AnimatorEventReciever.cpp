#include "ui_widgets/switches/AnimatorEventReciever.h"

#include "engine/object/Fields.h"

FIELDS(AnimatorEventReciever)
METHODS(AnimatorEventReciever, MakeEvent)
