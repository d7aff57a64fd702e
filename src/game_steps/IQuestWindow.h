#pragma once

class QuestInfo;

// The window that shows a quest's order; the step that hands out a quest's reward finds it by this.
class IQuestWindow {
public:
    // With `take`, it offers to claim the reward.
    virtual void Open(QuestInfo* order, bool take) = 0;

protected:
    ~IQuestWindow() = default;
};
