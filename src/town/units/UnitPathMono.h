#pragma once

#include "town/units/UnitPath.h"

// Holds the waypoint graph of a view.
class UnitPathMono : public Component {
    OBJECT(UnitPathMono, Component)
public:
    UnitPath Path;

    void OnWake() override { Path.Init(); }
};
