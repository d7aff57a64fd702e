#pragma once

#include "world/areas/visuals/AreaPrefab.h"

class AreaBorderBase;

// Holds the pieces around an area as its children.
class AreaPrefabBorders : public AreaPrefab {
    OBJECT(AreaPrefabBorders, AreaPrefab)
public:
    Ref<AreaBorderBase> Part;
    float MoveInsideDistance = 1;

    // At loading: when data has placed no pieces and the Part is a fence, copies of it are set around the owner.
    void PlaceMissingFence();
};
