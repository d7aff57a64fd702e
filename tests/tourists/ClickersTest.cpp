/*
 * Builds the scene that the clicker tests share and collects from it by finger. Icons, Spawner and
 * InBox return pieces of JSON, which Start puts into the manager's groups and child areas before
 * it opens the map. Waiting, CollectOne and TapOn then work on the running scene.
 */
#include "ClickersTest.h"

// The closing comma lets pieces be joined. Empty members leave a comma before the brace as well,
// so the reader must accept trailing commas.
std::string ClickersTest::Icons(int index, std::string_view members) {
    return Format(R"({ "index": {0}, "Drop": { "coins": 1 }, "Clickers": [{ "Icon": "wheat" }], {1} },)", index,
                  members);
}

std::string ClickersTest::Spawner(int maxCount, std::string_view groups) {
    return Format(R"({ "clickerArea": { "MaxCount": {0}, "Groups": [{1}] } },)", maxCount, groups);
}

std::string ClickersTest::InBox(int groupIndex) {
    // Along x the box runs from 0.5 to 7.5, within land 2, which runs from 0 to 8.
    return Format(R"({ "groupIndex": {0}, "Colliders": [{ "center": [4, 0, 0.2], "size": [7, 0, 7] }] },)", groupIndex);
}

void ClickersTest::Start(const Scene& scene) {
    StartOnMap(Format(R"(
        { "areaManager": { "allAreas": ["#a", "#b", "#c", "#d"], "areas": ["#a", "#b", "#c", "#d"] }, "children": [
          { "name": "a", "position": [-12, 0, 0], "area": { "index": 0, "Size": [8, 1, 8], "UnlockedByDefault": {0} } },
          { "name": "b", "position": [-4, 0, 0], "area": { "index": 1, "Size": [8, 1, 8] } },
          { "name": "c", "position": [4, 0, 0],
            "area": { "index": 2, "Size": [8, 1, 8], "UnlockedByDefault": true, "Mode": "Blocker" } },
          { "name": "d", "position": [12, 0, 0], "area": { "index": 3, "Size": [8, 1, 8], "UnlockedByDefault": {0} } } ] },
        { "clickerManager": { "DefaultObject": "clickers/Icon", "temps": [{1}], "groups": [{2}] }, "children": [{3}] },
        {4})",
                      scene.landIsOpen ? "true" : "false", scene.temps, scene.groups, scene.areas, scene.beside));
    // A new profile counts as one of another day until it has been saved.
    Me().Save();
}

std::vector<ClickerObject*> ClickersTest::Waiting(int index) {
    std::vector<ClickerObject*> objects = Manager().GetGroupEntities(Manager().FindGroup<PrefabGroup>(index));
    std::erase_if(objects, [](ClickerObject* object) { return !object->IsClickable(); });
    return objects;
}

void ClickersTest::CollectOne(int index) {
    // Looks up to 200 times with 0.1 seconds of play between, so it gives up after about 20
    // seconds.
    for (int patience = 200; Waiting(index).empty(); Play(0.1))
        if (--patience == 0) throw std::runtime_error("Nothing appears");
    Waiting(index).front()->OnTap();
}

void ClickersTest::TapOn(const SceneObject& object) {
    // The camera must move first, since a finger needs the point on the screen.
    WorldTouches::LookAt(object.Position());
    WorldTouches::Tap(object.Position() + Vector3(0, 0.3f, 0));
}
