#pragma once

#include "town/units/UnitPathPosition.h"

// Holds the waypoint graph of a view.
class UnitPathMono : public Component {
    OBJECT(UnitPathMono, Component)
public:
    UnitPath Path;

    void OnWake() override { Path.Init(); }
};
