#pragma once

#include "core/data/Database.h"
#include "quests/orders/TaskData.h"

// The order kinds, in data/tables/orders/. An order's OwnerID is an id of this table.
class TaskDatabase : public DatabaseOf<TaskDatabase, TaskData, TaskCategorySettings> {
    OBJECT(TaskDatabase, Database)
public:
    TaskDatabase() : DatabaseOf("orders") {}

    // Those whose reward list or premade orders can bring that item.
    std::vector<TaskData*> GetProducers(const ItemData* item) const;
};
