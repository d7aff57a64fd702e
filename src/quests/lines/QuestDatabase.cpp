/*
 * Registers the quest table, which adds no data fields.
 */
#include "quests/lines/QuestDatabase.h"

#include "engine/object/Fields.h"

FIELDS(QuestDatabase)
