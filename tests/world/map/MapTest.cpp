/*
 * Starts a player with a camera and a map, puts test boxes on that map and reads back which cells
 * hold them, so StartMap() has to come before the rest.
 */
#include "MapTest.h"

#include "engine/object/Fields.h"

FIELDS(Crate)

void Crate::SetFlipped(bool value, bool applyToMap) {
    if (std::exchange(flipped, value) == value) return;
    // The flip has just swapped the box's x and z sizes, so it is snapped afresh before the map
    // takes it: in mid-drag by starting the drag again, otherwise by putting it.
    Map::SnapToNavGrid(this);
    if (applyToMap && Map::IsDragging()) Map::Instance()->StartDrag(this);
    else if (applyToMap) Map::Instance()->ObjectPut(this);
}

Map& MapTest::StartMap(std::string_view members) {
    StartPlayer(R"({ "parts": ["EventSystem"] }, { "use": "camera/WorldCamera" },
                   { "use": "world/Map", "parts": [{ "is": "Map", "size": [50, 50], "regions": [], )" +
                std::string(members) + "}] }");
    Frames();
    WorldTouches::LookAt({});
    return TheMap();
}

Crate& MapTest::Put(Vector3 position, Vector3 size) {
    auto& crate = SceneObject::Create("crate").AddComponent<Crate>();
    crate.size = size;
    crate.GetObject().SetPosition(position);
    TheMap().ObjectPut(&crate);
    return crate;
}

std::vector<Vector2Int> MapTest::CellsOf(const Crate& crate, int priority) {
    std::vector<Vector2Int> cells;
    for (int index = 0; Node* node = TheMap().NodeAt(index); ++index)
        for (const Node::NodeElement& element : node->Objects())
            if (element.Object == &crate && element.Priority == priority) cells.push_back(node->Position());
    return cells;
}
