#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"

namespace Engine {
class Text;
}
class DragItemPrefab;
class GUIList;
class ItemCraftData;
class RecipePages;
class UIFeedBase;

// Beside a UIFeedBase: what its sheet says around the tiles. That is the main target's name, and a strip with what the
// tile that was pressed last takes, and what to do with it.
class RecipeSheet : public Component {
    OBJECT(RecipeSheet, Component)
public:
    void Describe(const DragItemPrefab& tile);
    // For a window whose tiles are not always used in the same way; seen from its next refresh on.
    void SetDragPrompt(StringLocale value) { dragPrompt = std::move(value); }

    void OnWake() override;

private:
    void OnUpdateInterface(UIFeedBase& updated);
    void Refresh();
    void ListComponents(const ItemCraftData& recipe);
    void FitWidth();
    void MakeRoom();

    Ref<Text> title, prompt;
    Ref<GUIList> components;  // of ItemPrefabs
    StringLocale dragPrompt, basketPrompt;
    StringLocale waitPrompt;  // for a tile that has nobody to serve at present
    // For a sheet that reaches the middle of the screen, where the tapped thing is shown.
    bool movesCamera = false;
    // The sheet is narrower by that much for each tile that its only page lacks, down to the least width.
    float tilePitch = 0, leastWidth = 0;
    Ref<RecipePages> pages;

    Ref<UIFeedBase> window;
    std::optional<int> describedId;
    float fullWidth = 0;
};
