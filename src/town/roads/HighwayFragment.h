#pragma once

#include "town/roads/RoadBase.h"

// A single tile that looks like the street, which must have woken before. It is neither saved nor touched.
class HighwayFragment : public RoadBase {
    OBJECT(HighwayFragment, RoadBase)
protected:
    void OnWake() override;
    void OnStart() override {}
};
