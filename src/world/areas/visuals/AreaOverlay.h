#pragma once

#include "presentation/mesh/TiledAreaBase.h"

// Covers the open Normal areas, or the locked ones, as one shape.
class AreaOverlay : public TiledAreaBase {
    OBJECT(AreaOverlay, TiledAreaBase)
public:
    bool InvertSelection = false;  // the locked ones
    int ExpandSelection = 0;       // cells added on every side of each

    // The first time at once, later over frames.
    void Recalculate();

private:
    void OnWake() override;
    void RecalculateSoon();
    Routine WaitAndRecalculate();

    bool isInit = false;
};
