#pragma once

// An entity that a script can hide and show.
class IEntityHidden {
public:
    virtual bool IsForcedHidden() const = 0;
    virtual void SetForcedHidden(bool value) = 0;

protected:
    ~IEntityHidden() = default;
};
