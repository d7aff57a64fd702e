#pragma once

#include "core/time/Clocks.h"
#include "support/MapObjectTest.h"
#include "world/areas/AreaManager.h"

// Areas of 4 by 4 in a row along x, from 0 at x = -12 on: 0 is open, 1 to 7 are locked, and 3 needs level 5.
// North of 0 lies 8, a public blocker; north of 1 lies 9, which is frozen. A tree stands in 1 and one in 9.
class AreaTest : public MapObjectTest {
protected:
    static constexpr std::string_view Table = R"("areaInfoByOrder": { "OrderedInfo": [
        { "Price": { "coins": 10 } },
        { "Price": { "coins": 20 }, "UnlockTime": 600, "Rewards": { "medal": 1 }, "Level": 2 },
        { "Price": { "coins": 30 }, "UnlockTime": 900, "Rewards": { "medal": 10 } } ] })";

    struct Scene {
        std::string_view controller = Table, manager = "", children = "", beside = "";
    };
    void Start() { Start(Scene()); }
    void Start(const Scene& scene);

    static Area& At(int index) { return *AreaManager::GetArea(index); }
    static std::vector<int> OpenOnes();
    static double NextPrice() { return At(7).Price()->at(0).Count(); }
    static void LoadZones(std::string section);
};
