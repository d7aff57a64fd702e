#pragma once

class QuestActionsOrder;

// The window that shows a running quest; the step that hands out a quest's reward finds it by this.
class IQuestWindow {
public:
    // With `take`, it offers to claim the reward.
    virtual void Open(QuestActionsOrder* order, bool take) = 0;

protected:
    ~IQuestWindow() = default;
};
