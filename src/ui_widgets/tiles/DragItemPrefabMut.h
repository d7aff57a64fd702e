#pragma once

#include "ui_widgets/tiles/DragItemPrefab.h"

// Its hint tells of the stack that the tile shows, whatever the tile's recipe, and also where that is a currency.
class DragItemPrefabMut : public DragItemPrefab {
    OBJECT(DragItemPrefabMut, DragItemPrefab)
public:
    void ShowHint() override;
};
