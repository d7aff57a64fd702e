#pragma once

#include "town/roads/RoadBase.h"

// A single tile that looks like the footpath, which must have woken before. It is neither saved nor touched.
class PathFragment : public RoadBase {
    OBJECT(PathFragment, RoadBase)
protected:
    void OnWake() override;
    void OnStart() override {}
};
