/*
 * Registers a step that has no fields of its own.
 */
#include "game_steps/economy/TutorialActionPartialSpeedup.h"

#include "engine/object/Fields.h"

FIELDS(TutorialActionPartialSpeedup)
CONSTANTS(TutorialActionPartialSpeedup, Name)
