/*
 * Builds the scene that the area tests share and reads results back from it. Start assembles the
 * scene text piece by piece, the map is started from it, and only then are coins handed out.
 * OpenOnes and LoadZones work on that running map, so Start has to come first.
 */
#include "AreaTest.h"

void AreaTest::Start(const Scene& scene) {
    ItemKind("medal", "unique");
    EntityKind("tree", R"({ "components": { "MAP": { "Size": [1, 2, 1] } }, "prefab": "village/oak" })");
    std::string areas, names;
    for (int index = 0; index < 10; ++index) {
        // An index without an entry, such as 4, gets an empty string and leaves a trailing comma
        // in its area, which the scene reader has to accept.
        static const std::map<int, std::string> special{{0, R"("UnlockedByDefault": true)"},
                                                        {3, R"("Level": 5, "EnabledForClick": true)"},
                                                        {5, R"("OwnerIndex": 40)"},
                                                        {6, R"("OwnerIndex": 40)"},
                                                        {8, R"("Mode": "Blocker", "UnlockedByDefault": true)"},
                                                        {9, R"("Mode": "Frozen")"}};
        // Positions are centres: index 9 gives x = 9 % 8 * 4 - 12 = -8 and z = 4, so it spans x
        // from -10 to -6 and holds the tree at -9.5.
        areas += Format(
            R"({ "name": "a{0}", "position": [{1}, 0, {2}], "area": { "index": {0}, "Size": [4, 1, 4], {3} } },)",
            index, index % 8 * 4 - 12, index / 8 * 4, special.contains(index) ? special.at(index) : "");
        names += Format(R"("#a{0}", )", index);
    }
    // An empty controller drops both this object and the "CustomController" link to it below, so
    // no link is left without a target.
    const std::string controller =
        scene.controller.empty() ? "" : Format(R"({ "name": "prices", {0} },)", scene.controller);
    StartOnMap(Format(R"({ "use": "services/Pricing" },
        { "name": "areas", "areaManager": { "allAreas": [{0}], "areas": [{0}], {1} {2} }, "children": [{3} {4} {5}] },
        { "entityPlacements": { "placements": [{ "number": 1, "kind": "tree", "Position": [-6.5, 0, 1.5] },
                                               { "number": 2, "kind": "tree", "Position": [-9.5, 0, 5.5] }] } }, {6})",
                      names, controller.empty() ? "" : R"("CustomController": "#prices",)", scene.manager, areas,
                      controller, scene.children, scene.beside));
    Give("coins", 1000);
}

std::vector<int> AreaTest::OpenOnes() {
    std::vector<int> indexes;
    for (Area* area : AreaManager::Instance()->AreasUnlocked) indexes.push_back(area->Index());
    // Sorted so that tests can compare indexes whatever order the areas were unlocked in.
    std::ranges::sort(indexes);
    return indexes;
}

void AreaTest::LoadZones(std::string section) {
    LoadWith({{"zn", std::move(section)}});
    AwaitEntities();
}
