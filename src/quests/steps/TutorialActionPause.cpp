/*
 * Registers a step that adds no behaviour to TutorialAction, whose Begin does nothing.
 */
#include "quests/steps/TutorialActionPause.h"

#include "engine/object/Fields.h"

FIELDS(TutorialActionPause)
CONSTANTS(TutorialActionPause, Name)
