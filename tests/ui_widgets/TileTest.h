/*
 * Sets up the ground on which tests of item tiles stand: a "saw" with a name and a bonus tied to
 * it, and a world where the same widget is placed twice. The constructor lays down the data;
 * StartWith then starts the player, opens the window and lets it settle. It has to run before the
 * helpers that look at widgets or at the hint.
 */
#pragma once

#include "engine/ui/Text.h"
#include "state/items/ItemData.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/hints/UIItemHint.h"

// The player, the hint, and an open window "Host" with a tile on each half of the screen: "left" and "right".
class TileTest : public EntityTest {
protected:
    TileTest() {
        ItemKind("saw", "unique");
        Data("languages/en/saw.json", R"({ "saw": "Saw" })");
        Data("settings/VIP.json", R"({ "Bonuses": [{ "is": "BonusItem", "name": "saws", "Item": "saw" }], "Settings": [
            { "BoosterType": "Multitool", "Bonuses": ["saws"] }, { "BoosterType": "FreeSeeds", "Icon": "wheat" } ] })");
    }

    void StartWith(std::string_view tile) {
        // {0} is the tile's widget name in both children, so the two differ only in name and
        // position, 400 to either side.
        const std::string windows = Format(R"(
            { "name": "Host", "use": "widgets/Window", "frame": { "size": [1200, 600] }, "children": [
                { "name": "left", "use": "widgets/{0}", "frame": { "position": [-400, 0] } },
                { "name": "right", "use": "widgets/{0}", "frame": { "position": [400, 0] } } ] },
            { "use": "windows/ItemHint" })",
                                           tile);
        StartPlayer(Format(R"({ "use": "camera/WorldCamera" }, { "use": "services/Pricing" }, {0})",
                           TestInterface::With(windows)));
        TestInterface::Settle();
        GUIManager::OpenWindow<WindowBase>();
        TestInterface::Settle();
    }

    // Goes through a stack of none, since only the item's data is wanted.
    static const ItemData* Good(std::string_view name) { return Stack(name, 0).Data(); }
    static UIItemHint& Hint() { return *UIItemHint::Find(); }
    static bool Shown(std::string_view path) { return FindWidget(path) != nullptr; }
    static std::string HintTitle() { return Hint().IsOpened() ? TextOf("ItemHint/name") : ""; }
};
