#pragma once

#include "quests/orders/QuestInfo.h"

// An entity that hands out orders.
class ITaskUser {
public:
    // None when it has none.
    virtual TaskData* GetTaskGenerator() = 0;
    // Its current orders; an empty place is none.
    virtual std::vector<SharedOrder> GetTasks() = 0;

protected:
    ~ITaskUser() = default;
};
