/*
 * Turns a list of ways into a graph and answers where a unit may go from a waypoint. Init builds
 * the nodes and connections from WalkPath, so later changes to the ways count only after it has
 * run again. GetNext gathers the neighbours, keeps those with the fewest users and picks one at
 * random; the user counts are only read here.
 */
#include "town/units/UnitPath.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "town/units/UnitPathPosition.h"

FIELDS(UnitPath, WalkPath)
FIELDS(UnitPath::Transition, Type, Start, End)
FIELDS(UnitPath::AnimationState, AnimationName, FlipState, DurationOffset)

static void KeepLeastUsed(UnitPath::Waypoints& list) {
    // Empty references go first, since the loop below reads Users through each entry.
    std::erase(list, nullptr);
    int least = INT_MAX;
    for (UnitPathPosition* node : list) least = std::min(least, node->Users);
    std::erase_if(list, [&](UnitPathPosition* node) { return node->Users != least; });
}

void UnitPath::NodeInfo::Add(const Transition& way) {
    ExList::AddOnce(Transitions, way);
    IsDynamic |= way.Type == TransitionType::MoveAlong;
    Connections.push_back(way.Start == Owner ? way.End : way.Start);
}

void UnitPath::Init() {
    std::erase_if(WalkPath, [](const Transition& way) { return !way.Start || !way.End; });
    nodes.clear();
    connections.clear();
    for (const Transition& way : WalkPath) {
        for (Ref<UnitPathPosition> end : {way.Start, way.End})
            if (ExList::AddOnce(nodes, end)) connections[end.Id()].Owner = end;
        connections[way.Start.Id()].Add(way);
        // A OneWay is known only to its start: from A to B, A has the neighbour B, and B has none
        // by it.
        if (way.Type != TransitionType::OneWay) connections[way.End.Id()].Add(way);
    }
}

void UnitPath::GatherConnections(const UnitPathPosition* current, const UnitPathPosition* previous,
                                 Waypoints& found) const {
    // Cleared before any return, because GetNext hands in a list that still holds the neighbours
    // of its last call.
    found.clear();
    auto known = current ? connections.find(current->Id()) : connections.end();
    if (known == connections.end()) return;
    const NodeInfo& info = known->second;
    if (!info.IsDynamic) return found.assign(info.Connections.begin(), info.Connections.end());
    for (const Transition& way : info.Transitions) {
        Ref<UnitPathPosition> other = way.Start == current ? way.End : way.Start;
        // Where A-B and B-C are both MoveAlong, a unit that came to B from A is offered only C. At
        // a dead end of this type the list stays empty.
        if (way.Type != TransitionType::MoveAlong || other != previous) ExList::AddOnce(found, other);
    }
}

UnitPath::Waypoints UnitPath::GetConnections(const UnitPathPosition* current, const UnitPathPosition* previous) const {
    Waypoints found;
    GatherConnections(current, previous, found);
    return found;
}

UnitPath::Waypoints UnitPath::GetLeastUsers(Waypoints list) {
    KeepLeastUsed(list);
    return list;
}

UnitPathPosition* UnitPath::GetNext(const UnitPathPosition* current, UnitPathPosition* previous) const {
    if (!current) return IsEmtpy() ? previous : GetFirst();
    static Waypoints choice;  // keeps its memory, so that wandering allocates nothing
    GatherConnections(current, previous, choice);
    KeepLeastUsed(choice);
    return ExList::GetRandom(choice);
}

UnitPathPosition* UnitPath::GetRandom() const { return ExList::GetRandom(nodes); }

UnitPathPosition* UnitPath::GetFirst() const { return IsEmtpy() ? nullptr : WalkPath.front().Start.Get(); }

UnitPathPosition* UnitPath::GetNearest(Vector3 position) const {
    // A waypoint that is gone counts as infinitely far, so that it can't win against a living one.
    auto distance = [&](UnitPathPosition* node) { return node ? glm::distance(node->Center(), position) : INFINITY; };
    return nodes.empty() ? nullptr : std::ranges::min(nodes, {}, distance).Get();
}

UnitPathPosition* UnitPath::GetOverlapping(Vector3 position) const {
    for (UnitPathPosition* node : nodes)
        if (node && IsInside(*node, position)) return node;
    return nullptr;
}

bool UnitPath::IsInside(const UnitPathPosition& node, Vector3 position) {
    Vector3 local = node.GetObject().ToLocal(position);
    // Size.y is the depth along z. With a Size.x of 3, a local x of 1.5 is still inside.
    return std::abs(local.x) <= node.Size.x / 2 && std::abs(local.z) <= node.Size.y / 2;
}
