#pragma once

// A window, as the things inside it see it.
class IOpenable {
public:
    virtual bool IsOpened() const = 0;

protected:
    ~IOpenable() = default;
};
