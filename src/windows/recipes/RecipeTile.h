#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {
class Image;
class Text;
}
class DragItemPrefab;

// Beside a DragItemPrefab on a RecipeSheet: it writes the recipe's time, and has the sheet tell of the tile when that
// is pressed. A recipe that pays coins is a sale: its tile shows the goods that leave, and the coins on its corner.
class RecipeTile : public Component, public IPressHandler {
    OBJECT(RecipeTile, Component)
public:
    DragItemPrefab& Tile() const;
    // After the tile's Init.
    void Refresh();
    bool IsSale() const;
    // As the one of which the sheet tells.
    void Mark(bool marked) { ring->SetActive(marked); }
    void SetWidth(float width);

    void OnPointerDown(PointerEvent& event) override;

private:
    void ShowGoods();

    Ref<Text> timeText;
    Ref<SceneObject> countPlate;  // behind the tile's text, while there is one
    Ref<SceneObject> coin, ring;
    std::vector<Ref<Image>> otherGoods;  // of a sale, after the first
};
