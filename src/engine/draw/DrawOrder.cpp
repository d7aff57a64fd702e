/*
 * Puts renderers in drawing order while keeping the members of each sorting group together. Sort
 * lists every renderer and, through Enter, the groups around it in one flat list, where each item
 * names its surrounding group by age. Once that is sorted, members of one group lie side by side,
 * and Collect starts at group 0 and puts each group's members in the group's place.
 */
#include "engine/draw/DrawOrder.h"

#include "engine/draw/Renderer.h"
#include "engine/draw/SortingGroup.h"

namespace Engine {

static uint64_t sorting = 0;

// A bubble is seen over everything that stands, also where it belongs to something that is drawn as one.
static SortingGroup* Holding(SortingLayer layer, SortingGroup* group) {
    return group && layer == SortingLayer::Bubbles && group->GetSortingLayer() < layer ? nullptr : group;
}

bool DrawOrder::Item::operator<(const Item& other) const {
    if (around != other.around) return around < other.around;
    if (layer != other.layer) return layer < other.layer;
    if (order != other.order) return order < other.order;
    if (nearness != other.nearness) return nearness < other.nearness;
    return age < other.age;
}

void DrawOrder::Sort(std::vector<Renderer*>& renderers, Vector3 viewDirection) {
    ++sorting;
    direction = viewDirection;
    items.clear();
    for (Renderer* renderer : renderers) {
        uint64_t around = Enter(Holding(renderer->sortingLayer, renderer->Group()));
        items.push_back(
            {around, renderer->sortingLayer, renderer->sortingOrder, Nearness(*renderer), renderer->age, renderer});
    }
    std::sort(items.data(), items.data() + items.size());
    renderers.clear();
    Collect(0, renderers);
}

uint64_t DrawOrder::Enter(SortingGroup* group) {
    if (!group) return 0;
    // The first visit during a Sort stamps the group and lists it with those around it; later
    // visits find the stamp and only return the age.
    if (std::exchange(group->lastSorting, sorting) != sorting) {
        uint64_t around = Enter(Holding(group->sortingLayer, SortingGroup::Around(group->GetObject().Parent())));
        items.push_back({around, group->sortingLayer, group->sortingOrder, Nearness(*group), group->age, nullptr});
    }
    return group->age;
}

// In coarse steps, so that rounding doesn't decide between pictures in one plane.
float DrawOrder::Nearness(const Component& component) const {
    const Vector4& position = component.GetObject().LocalToWorld()[3];
    float distance = position.x * direction.x + position.y * direction.y + position.z * direction.z;
    // Farther items get smaller values and so come first. Distances of 2 and 2.0001 both give
    // -2048, which leaves the choice to age. NaN becomes 0, since it would break the strict
    // ordering that std::sort needs.
    return std::isnan(distance) ? 0 : -std::round(distance * 1024);
}

void DrawOrder::Collect(uint64_t group, std::vector<Renderer*>& renderers) const {
    const Item* end = items.data() + items.size();
    auto before = [group](const Item& item) { return item.around < group; };
    // Items are sorted by around before anything else, so a binary search finds the group's first
    // member and the loop ends at the next group.
    for (auto* item = std::partition_point(items.data(), end, before); item != end && item->around == group; ++item) {
        if (item->renderer) renderers.push_back(item->renderer);
        else Collect(item->age, renderers);
    }
}

}
