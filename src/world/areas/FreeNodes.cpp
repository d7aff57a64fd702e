/*
 * Keeps a list of node pointers for each area and, for each node, the area and the slot where it
 * stands, so that a node is found without a search. Reset sizes both tables and has to come first,
 * because Add passes over indices outside them.
 */
#include "world/areas/FreeNodes.h"

#include "core/collections/ExList.h"
#include "world/map/Node.h"

void FreeNodes::Reset(size_t areaCount, size_t nodeCount) {
    lists.assign(areaCount, {});
    places.assign(nodeCount, {});
}

void FreeNodes::Add(int area, Node& node) {
    if (!ExList::IsInRange(lists, area) || !ExList::IsInRange(places, node.NodeInGridIndex())) return;
    Place& place = places[node.NodeInGridIndex()];
    Remove(place.area, node);
    place = {area, lists[area].size()};
    lists[area].push_back(&node);
}

void FreeNodes::Remove(int area, Node& node) {
    if (area < 0 || ExList::Get(places, node.NodeInGridIndex()).area != area) return;
    const size_t vacant = std::exchange(places[node.NodeInGridIndex()], {}).inList;
    std::vector<Node*>& list = lists[area];
    Node* last = list.back();
    list.pop_back();
    if (last == &node) return;
    // The last node fills the hole: taking B out of [A, B, C] leaves [A, C], and C's slot changes
    // from 2 to 1.
    list[vacant] = last;
    places[last->NodeInGridIndex()].inList = vacant;
}

std::span<Node* const> FreeNodes::Of(int area) const {
    return ExList::IsInRange(lists, area) ? lists[area] : std::span<Node* const>();
}
