#pragma once

#include "engine/ui/LayoutGroup.h"

// A row whose flexible children get a whole number of tiles, so that a repeating picture in them ends at a seam.
// The other children are stretched or squeezed to make up for it. Heights stay as they are.
class TiledLayoutGroup : public LayoutGroup {
    OBJECT(TiledLayoutGroup, LayoutGroup)
public:
    enum class PreferedRounding { Round, Floor, Ceil };

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    struct Tiling {
        float freeSpace;   // for the flexible children
        float factor;      // of the preferred widths
        float correction;  // what rounding has added to the free space
    };

    Tiling FitTiles(float width, float preferred) const;
    float WholeTiles(float tiles) const;
    void ArrangeWidths();

    float TileSize = 45, TotalSizeOffset = 0;
    PreferedRounding Rounding = PreferedRounding::Round;
};
ENUM(TiledLayoutGroup::PreferedRounding, Round, Floor, Ceil)
