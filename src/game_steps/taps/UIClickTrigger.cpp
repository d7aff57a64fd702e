#include "game_steps/taps/UIClickTrigger.h"

#include "engine/object/Fields.h"

FIELDS(UIClickTrigger)
