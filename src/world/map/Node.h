#pragma once

#include "engine/object/Enum.h"
#include "engine/object/Ref.h"
#include "world/map/IMapObject.h"

// One cell of the map: what kind of ground it is, and what stands on it or hides it. It lives as long as its map.
class Node {
public:
    enum class Tag { Normal, Blocked, Road, Path, Sidewalk };

    // Whether a point of the ground shows the object. All cells of one stamp share it.
    using PointTest = std::function<bool(Vector3)>;
    using Checker = std::shared_ptr<const PointTest>;

    struct NodeElement {
        Ref<IMapObject> Object;
        int Priority = 0;  // 0 where it stands; n in the n-th row that it hides
        Checker CollisionChecker;

        bool IsGroundLevel() const { return Priority == 0; }
    };

    Node(Vector2Int position, int index, Vector3 worldPosition)
        : position(position), index(index), worldPosition(worldPosition) {}

    Vector2Int Position() const { return position; }
    int NodeInGridIndex() const { return index; }
    // Of its centre.
    Vector3 WorldPosition() const { return worldPosition; }

    Tag Tags() const { return tags; }
    void SetTags(Tag value) { tags = value; }
    bool Walkable() const { return tags != Tag::Blocked; }
    static Tag TagsMerge(Tag source, Tag applied);

    // The highest priority first, which is the nearest to the camera; equal ones as they came.
    const std::vector<NodeElement>& Objects() const { return objects; }
    int Count() const { return int(objects.size()); }
    void Add(IMapObject& object, int priority, Checker collisionChecker = {});
    // Only its last element.
    bool Remove(const IMapObject& object);

    // What stands here.
    IMapObject* GetObject() const;
    // What can be tapped at that point, from the element at that depth on.
    IMapObject* GetObject(Vector3 point, int depth);
    std::vector<IMapObject*> GetObjects(Vector3 point, int depth, bool checkCollisions = true);
    bool Contains(const IMapObject& object, bool groundLevelOnly = false) const;
    // Nothing stands here, except perhaps that object.
    bool IsFree(const IMapObject* object = nullptr) const;

private:
    std::span<const NodeElement> LivingFrom(int depth);

    std::vector<NodeElement> objects;
    Vector2Int position;
    int index;
    Vector3 worldPosition;
    Tag tags = Tag::Normal;
};
ENUM(Node::Tag, Normal, Blocked, Road, Path, Sidewalk)
