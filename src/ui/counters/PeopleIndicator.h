#pragma once

#include "ui/counters/ResourceIndicator.h"

// A counter whose number takes a colour when it pulses.
class PeopleIndicator : public ResourceIndicator {
    OBJECT(PeopleIndicator, ResourceIndicator)
public:
    using ResourceIndicator::FinalPulse;
    using ResourceIndicator::SetValue;
    // Always in the short form.
    void SetValue(double shown) override;
    void Pulse() override;
    void FinalPulse() override { FinalPulse(0.3f); }
    void StartTween(Color color);
};
