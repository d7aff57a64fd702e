/*
 * Keeps a cell's elements in one list, sorted by falling priority, so that a search from the front
 * meets first what the camera sees first. What stands on the cell has priority 0 and lies at the
 * end. The elements refer to objects weakly: tap queries drop the dead ones, while the const
 * queries step over them.
 */
#include "world/map/Node.h"

static bool IsTappedAt(const Node::NodeElement& element, Vector3 point) {
    return element.Object->IsClickable() && (!element.CollisionChecker || (*element.CollisionChecker)(point));
}

Node::Tag Node::TagsMerge(Tag source, Tag applied) {
    if (source == Tag::Blocked || applied == Tag::Blocked) return Tag::Blocked;
    // Road and path give a sidewalk in either order. Otherwise both outlast what is applied: a
    // road under Normal stays a road.
    if (source == Tag::Road) return applied == Tag::Path ? Tag::Sidewalk : source;
    if (source == Tag::Path) return applied == Tag::Road ? Tag::Sidewalk : source;
    return applied;
}

void Node::Add(IMapObject& object, int priority, Checker collisionChecker) {
    // Finds the first element of lower priority, so equals keep their order of arrival: into 2, 1,
    // 0 a new 1 goes to index 2, behind the old 1.
    auto lower = std::ranges::upper_bound(objects, priority, std::greater(), &NodeElement::Priority);
    objects.insert(lower, {&object, priority, std::move(collisionChecker)});
}

bool Node::Remove(const IMapObject& object) {
    auto last = std::find_if(objects.rbegin(), objects.rend(),
                             [&](const NodeElement& element) { return element.Object == &object; });
    if (last == objects.rend()) return false;
    // The base of a reverse iterator points one past its element, hence the step back.
    objects.erase(std::prev(last.base()));
    return true;
}

IMapObject* Node::GetObject() const {
    for (const NodeElement& element : objects)
        if (element.IsGroundLevel() && element.Object) return element.Object;
    return nullptr;
}

IMapObject* Node::GetObject(Vector3 point, int depth) {
    for (const NodeElement& element : LivingFrom(depth))
        if (IsTappedAt(element, point)) return element.Object;
    return nullptr;
}

std::vector<IMapObject*> Node::GetObjects(Vector3 point, int depth, bool checkCollisions) {
    std::vector<IMapObject*> found;
    for (const NodeElement& element : LivingFrom(depth))
        if (checkCollisions ? IsTappedAt(element, point) : element.Object->IsClickable())
            found.push_back(element.Object);
    return found;
}

bool Node::Contains(const IMapObject& object, bool groundLevelOnly) const {
    return std::ranges::any_of(objects, [&](const NodeElement& element) {
        return (!groundLevelOnly || element.IsGroundLevel()) && element.Object == &object;
    });
}

bool Node::IsFree(const IMapObject* object) const {
    return std::ranges::none_of(objects, [&](const NodeElement& element) {
        return element.IsGroundLevel() && element.Object && element.Object != object;
    });
}

std::span<const Node::NodeElement> Node::LivingFrom(int depth) {
    // Dead elements go first, so that depth counts living ones only. A depth beyond the end gives
    // an empty span, a negative one the whole list.
    std::erase_if(objects, [](const NodeElement& element) { return !element.Object; });
    return std::span(objects).subspan(size_t(std::clamp(depth, 0, Count())));
}
