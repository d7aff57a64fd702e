#pragma once

// A component that takes taps on its object of the world, or on one below it.
class IClickable {
public:
    virtual ~IClickable() = default;
    virtual void OnTap() = 0;
};
