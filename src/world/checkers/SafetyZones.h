#pragma once

#include "engine/object/Ref.h"
#include "world/map/IMapObject.h"

class Node;

// The rings of cells around the objects that use safety, kept in step with the map's stamps.
class SafetyZones {
public:
    // Before the first scene.
    static void Init();

    // Both are empty for none.
    static std::vector<Node*> GetSafetyNodes(const IMapObject* object);
    static std::span<const Ref<IMapObject>> GetSafetyObjects(const Node* node);

    static void SafetyAdd(IMapObject& object);
    static void SafetyRemove(IMapObject& object);

private:
    static void Reset(Vector3 centre, int width, int depth);

    // By the object's id: the indices of its zone's cells.
    static inline std::unordered_map<uint64_t, std::vector<int>> safetyZoneNodes;
    // By a cell's index.
    static inline std::vector<std::vector<Ref<IMapObject>>> objectsOnGrid;
};
