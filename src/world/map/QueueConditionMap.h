#pragma once

#include "core/time/Delay.h"

// Keeps queued actions waiting while an object is dragged, or waits to be placed.
class QueueConditionMap : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void CheckMap();
};
