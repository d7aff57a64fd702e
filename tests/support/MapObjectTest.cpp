/*
 * Sets up a scene with a camera, a map and touches, and moves entities over it as a finger would.
 * Kinds from Building have to be written before StartOnMap.
 */
#include "support/MapObjectTest.h"

int MapObjectTest::Building(std::string_view path, std::string_view mapMembers) {
    return EntityKind(path, Format(R"({ "components": { "MAP": { {0} } },
        "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "storage_barn" } } })",
                                   mapMembers));
}

Player& MapObjectTest::StartOnMap(std::string_view moreInScene) {
    return StartPlayer(Format(R"({ "parts": ["EventSystem"] }, { "use": "camera/WorldCamera" },
        { "use": "world/Map", "set": { "Map.regions": [] } }, {0})",
                              moreInScene));
}

EntityBase* MapObjectTest::StandingAt(Vector3 point) {
    // An empty cell and an object that is no MapObject both give null.
    auto* standing = dynamic_cast<MapObject*>(Map::Instance()->NodeAt(point)->GetObject());
    return standing ? standing->Entity() : nullptr;
}

void MapObjectTest::Carry(EntityBase& entity, Vector3 to) {
    WorldTouches::LookAt(entity.Position());
    WorldTouches::Press(entity.Position(), WorldTouches::LongPressSeconds);
    // What is held floats ahead of the finger, by less than shows in the cell that it snaps to.
    Vector3 finger = to;
    // Each round corrects the finger by 0.7 of what the entity still lacks: if it stands 2 short,
    // the finger goes 1.4 further.
    for (int tries = 0; tries < 4 && !SamePosition(entity.Position(), to); ++tries) {
        WorldTouches::MoveTo(finger);
        finger += (to - entity.Position()) * 0.7f;
    }
    if (!SamePosition(entity.Position(), to)) throw std::runtime_error("The entity did not follow the finger");
}
