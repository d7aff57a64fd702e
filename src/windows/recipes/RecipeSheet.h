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
class EntityBase;
class GUIList;
class ItemCraftData;
class RecipePages;

// Beside a UIFeedBase: what its sheet says around the tiles. That is the main target's name, and a strip with what the
// tile that was pressed last takes, and what to do with it. The strip stands beside one or two tiles, and below more.
class RecipeSheet : public Component {
    OBJECT(RecipeSheet, Component)
public:
    void Describe(const DragItemPrefab& tile);
    // Moves the camera only if the sheet covers it, or it is out of sight, or the window zooms in on it.
    void MakeRoomFor(const EntityBase& target) const;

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
    void MakeRoomAround(const EntityBase& field) const;
    Rect Room() const;
    // In pixels, from below, and from above.
    Vector2 Covered() const;
    float CoveredAbove() const;
    Routine MakeRoomOnTurnedScreen();
    void OnSizeChanged() { StartRoutine(MakeRoomOnTurnedScreen()); }

    Ref<Text> title, prompt;
    Ref<GUIList> components;  // of ItemPrefabs
    Ref<Frame> strip, tiles;
    Ref<Group> tilesLook;
    StringLocale waitPrompt;  // for a tile that has nobody to serve at present
    // For targets that the camera doesn't show at a tap.
    bool movesCamera = false;
    // The sheet is as wide as its tiles need, but no narrower than the least width.
    float tilePitch = 0, leastWidth = 0;
    float stripWidth = 0, stripSaves = 0;  // beside the tiles: its least width, and by how much the sheet is lower
    Ref<RecipePages> pages;
    // For a window that may come to stand on it, on an upright screen, or from that height on, on a wide one: nothing
    // that this one serves is left behind that. 0 for none.
    float portraitRoomAbove = 0, wideCeiling = 0;

    Ref<UIFeedBase> window;
    std::optional<int> describedId;
    float fullHeight = 0, promptHeight = 0;
    std::array<Vector2, 2> stripOffsets, tilesOffsets;  // as authored, with the strip below
    bool isStripBeside = false, isStockShown = true;
    UIFeedBase::Intake shownIntake = UIFeedBase::Intake::Open;
};
