#pragma once

#include "core/time/Delay.h"

// Keeps queued actions waiting while a window other than a secondary one is open.
class QueueConditionWindows : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void CheckWindow() { CallConditionModified(); }
};
