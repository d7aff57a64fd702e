/*
 * Lets code ask for a level without knowing the concrete type.
 */
#pragma once

class ILeveled {
public:
    virtual ~ILeveled() = default;
    virtual int Level() const = 0;
};
