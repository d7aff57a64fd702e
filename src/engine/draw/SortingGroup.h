#pragma once

#include "engine/draw/SortingLayer.h"
#include "engine/scene/Component.h"

namespace Engine {

// The renderers and groups at and below its object are sorted among themselves, and drawn as one at its place.
// A group of a lower layer doesn't hold back what is in the layer Bubbles.
class SortingGroup : public Component {
    OBJECT(SortingGroup, Component)
public:
    SortingLayer GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(SortingLayer value) { orderVersion += std::exchange(sortingLayer, value) != value; }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { orderVersion += std::exchange(sortingOrder, value) != value; }

    // The nearest one that is switched on, at or above an object.
    static SortingGroup* Around(const SceneObject* object);
    // The first differs whenever any group has come or gone, the second also when one has changed its order.
    static uint32_t MembershipVersion() { return membershipVersion; }
    static uint32_t OrderVersion() { return membershipVersion + orderVersion; }

    void OnEnable() override { ++membershipVersion; }
    void OnDisable() override { ++membershipVersion; }
    void OnMemberAnimated() override { ++orderVersion; }

private:
    friend class DrawOrder;
    static inline uint32_t membershipVersion = 1, orderVersion = 0;

    SortingLayer sortingLayer = SortingLayer::Default;
    int sortingOrder = 0;

    uint64_t age = NextSortingAge();
    uint64_t lastSorting = 0;
};

}
