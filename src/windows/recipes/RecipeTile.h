#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {
class Text;
}
class DragItemPrefab;

// Beside a DragItemPrefab on a RecipeSheet: it writes the recipe's time and the coins that it pays, and has the sheet
// tell of the tile when that is pressed.
class RecipeTile : public Component, public IPressHandler {
    OBJECT(RecipeTile, Component)
public:
    DragItemPrefab& Tile() const;
    // After the tile's Init.
    void Refresh();

    void OnPointerDown(PointerEvent& event) override;

private:
    Ref<Text> timeText;
    Ref<SceneObject> countPlate;  // behind the tile's text, while there is one
};
