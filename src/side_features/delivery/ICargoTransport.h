#pragma once

#include "engine/object/Event.h"

// What carries a building's goods away and comes back.
class ICargoTransport {
public:
    Event<> OnReturn;

    // At once; with cargo it brings the rewards.
    virtual void PutInPark(bool cargo) = 0;
    // It arrives after so many seconds.
    virtual void Summon(bool cargo, int seconds) = 0;
    // It loads, leaves, and is back after so many seconds.
    virtual void Send(int64_t seconds) = 0;
    virtual void SpeedUp() = 0;
    virtual bool IsMoving() = 0;
    virtual void UnLoad() = 0;

protected:
    ~ICargoTransport() = default;
};
