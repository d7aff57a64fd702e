#pragma once

// Marks components that are switched off on the copy of a character that the interface shows.
class IDisableInGUI {
public:
    virtual ~IDisableInGUI() = default;
};
