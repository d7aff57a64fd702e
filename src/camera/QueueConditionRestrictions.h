#pragma once

#include "core/time/Delay.h"

// Keeps queued actions waiting while the interface is blocked.
class QueueConditionRestrictions : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;
};
