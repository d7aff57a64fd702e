/*
 * Checks two widgets whose content depends on what was shown last: an object that serves as two
 * windows and switches its parts by the one opened, and a drag tile whose hint describes the stack
 * on the tile. Both build their widgets from JSON and then read what is visible.
 */
#include "economy/production/ItemCraftData.h"
#include "engine/object/Fields.h"
#include "ui/windows/WindowModeSwitcher.h"
#include "ui_widgets/TileTest.h"
#include "ui_widgets/tiles/DragItemPrefabMut.h"

// The class names matter: the switcher's modes in the test below are named after these two
// windows.
class FirstLook : public WindowBase {
    OBJECT(FirstLook, WindowBase)
};
class SecondLook : public WindowBase {
    OBJECT(SecondLook, WindowBase)
};
FIELDS(FirstLook)
FIELDS(SecondLook)

namespace {

struct SmallWidgets : TileTest {};

}

TEST_F(SmallWidgets, AnObjectOfTwoWindowsLooksLikeTheOneOpenedLast) {
    StartPlayer(TestInterface::With(R"({ "name": "both", "use": "widgets/Window", "parts": ["FirstLook", "SecondLook",
        { "is": "WindowModeSwitcher", "mode": -1, "ModeObjects": [
            { "ModeName": "FirstLook", "Objects": ["#low"] }, { "ModeName": "SecondLook", "Objects": ["#high"] } ] }],
        "children": [{ "name": "low" }, { "name": "high" }] },
        { "name": "elsewhere", "use": "widgets/Window", "parts": ["WindowBase"] })"));
    TestInterface::Settle();
    GUIManager::OpenWindow<FirstLook>();
    EXPECT_TRUE(Shown("both/low") && !Shown("both/high"));
    GUIManager::OpenWindow<SecondLook>();
    EXPECT_TRUE(Shown("both/high") && !Shown("both/low"));
    // With this setting the third window opens without closing the others, so the shared object
    // must keep the look of SecondLook.
    GUIManager::GetWindow<WindowBase>()->SetSettings(WindowSettings::NoCloseallOnOpen);
    GUIManager::OpenWindow<WindowBase>();
    EXPECT_TRUE(Shown("both/high"));
}

TEST_F(SmallWidgets, TheHintOfAChangedTileTellsOfTheShownStack) {
    Data("templates/widgets/ChangedTile.json",
         R"({ "use": "widgets/DragTile", "remove": ["DragItemPrefab"], "parts": [{ "is": "DragItemPrefabMut",
              "Image": "#icon", "Text": "#label", "showHint": false }] })");
    StartWith("ChangedTile");
    auto& tile = WidgetAt<DragItemPrefabMut>("left");
    Owned<ItemCraftData> recipe = Make<ItemCraftData>();
    // The recipe makes bread but costs coins. The tile shows the component, so the hint must be
    // titled after the coins and not the bread.
    recipe->Item = Stack("bread", 1);
    recipe->Components = {Stack("coins", 5)};
    tile.Init(recipe.Get(), nullptr, true, 0, true);
    // The template turns showHint off, so the hint is asked for directly instead of by a tap.
    tile.ShowHint();
    EXPECT_EQ(HintTitle(), Language::Get("coins"));
}
