/*
 * Ties the quest entries to one table, where saved ids are looked up.
 */
#pragma once

#include "core/data/Database.h"
#include "quests/lines/QuestData.h"

// The quests, in data/tables/quests/.
class QuestDatabase : public DatabaseOf<QuestDatabase, QuestData> {
    OBJECT(QuestDatabase, Database)
public:
    QuestDatabase() : DatabaseOf("quests") {}
};
