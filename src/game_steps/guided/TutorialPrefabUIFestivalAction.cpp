/*
 * Registers the component's type with no fields of its own.
 */
#include "game_steps/guided/TutorialPrefabUIFestivalAction.h"

#include "engine/object/Fields.h"

FIELDS(TutorialPrefabUIFestivalAction)
