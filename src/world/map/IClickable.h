#pragma once

// A component that takes taps on its object of the world, or on one below it.
class IClickable {
public:
    virtual ~IClickable() = default;
    virtual void OnTap() = 0;
    // It takes taps whatever a script restricts, since they can't lead the player away from that.
    virtual bool IsHarmless() const { return false; }
};
