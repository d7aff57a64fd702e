#pragma once

class QuestInfo;
class TaskData;

// An entity that hands out orders.
class ITaskUser {
public:
    // None when it has none.
    virtual TaskData* GetTaskGenerator() = 0;
    // Its current orders; an empty place is none.
    virtual std::vector<QuestInfo*> GetTasks() = 0;

protected:
    ~ITaskUser() = default;
};
