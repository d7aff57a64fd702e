#pragma once

#include "support/MapObjectTest.h"
#include "tourists/clickers/ClickerArea.h"
#include "tourists/clickers/ClickerManager.h"
#include "tourists/clickers/ClickerObject.h"
#include "tourists/clickers/ClickerSavedata.h"

// Map areas of 8 by 8 in a row along x: 0 at x = -12 is open, 1 at -4 is locked, 2 at 4 is a public blocker, and 3 at
// 12 is open. There is no level table, so a level is only what the test sets.
class ClickersTest : public MapObjectTest {
protected:
    struct Scene {
        std::string temps, areas, groups, beside;
        bool landIsOpen = true;
    };

    // A template group that pays a coin; its one member is an icon.
    static std::string Icons(int index, std::string_view members = "");
    // A spawn area, and the parts of its "Groups": one that spawns in a wide box on the public ground.
    static std::string Spawner(int maxCount, std::string_view groups);
    static std::string InBox(int groupIndex);
    void Start(const Scene& scene);

    static ClickerManager& Manager() { return *ClickerManager::Instance(); }
    static ClickerGroup& Group(int index) { return *Manager().FindGroup(index); }
    static int Outstanding(int index) { return ClickerSavedata::Current()->GetClicks(&Group(index)); }
    // Those of a template group that a finger can collect.
    static std::vector<ClickerObject*> Waiting(int index);
    static void Play(double seconds) { Frames(int(std::ceil(seconds * 10)), 0.1); }
    // Waits for one, and taps it.
    static void CollectOne(int index);
    static void TapOn(const SceneObject& object);
};
