#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "windows/recipes/UIFeedBase.h"

namespace Engine {
class Frame;
class Group;
class Text;
}
class DragItemPrefab;
class GUIList;
class ItemCraftData;
class RecipePages;

// Beside a UIFeedBase: what its sheet says around the tiles. That is the main target's name, and a strip with what the
// tile that was pressed last takes, and what to do with it. The strip stands beside one or two tiles, and below more.
class RecipeSheet : public Component {
    OBJECT(RecipeSheet, Component)
public:
    void Describe(const DragItemPrefab& tile);

    void OnWake() override;
    void OnFrame() override;

private:
    void OnUpdateInterface(UIFeedBase& updated);
    void OnItemsUpdated() { isStockShown = false; }
    void Refresh();
    void ListComponents(const DragItemPrefab& tile);
    std::string PromptFor(const DragItemPrefab& tile) const;
    void Fit();
    void OnOpened();
    void MakeRoom();
    Routine MakeRoomOnTurnedScreen();
    void OnSizeChanged() { StartRoutine(MakeRoomOnTurnedScreen()); }

    Ref<Text> title, prompt;
    Ref<GUIList> components;  // of ItemPrefabs
    Ref<Frame> strip, tiles;
    Ref<Group> tilesLook;
    StringLocale waitPrompt;  // for a tile that has nobody to serve at present
    // The sheet is as wide as its tiles need, but no narrower than the least width.
    float tilePitch = 0, leastWidth = 0;
    float stripWidth = 0, stripSaves = 0;  // beside the tiles: its least width, and by how much the sheet is lower
    Ref<RecipePages> pages;

    Ref<UIFeedBase> window;
    std::optional<int> describedId;
    float fullHeight = 0, promptHeight = 0;
    std::array<Vector2, 2> stripOffsets, tilesOffsets;  // as authored, with the strip below
    bool isStripBeside = false, isStockShown = true;
    UIFeedBase::Intake shownIntake = UIFeedBase::Intake::Open;
};
