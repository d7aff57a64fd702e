#pragma once

#include "engine/draw/SortingLayer.h"

namespace Engine {

class Component;
class Renderer;
class SortingGroup;

// Puts renderers in the order in which they are drawn; see SortingLayer and SortingGroup. It keeps its memory.
class DrawOrder {
public:
    void Sort(std::vector<Renderer*>& renderers, Vector3 viewDirection);

private:
    // A renderer or a group, among the others of the group around it.
    struct Item {
        uint64_t around;  // that group's age; 0 outside all
        SortingLayer layer;
        int order;
        float nearness;
        uint64_t age;
        Renderer* renderer;  // none for a group

        bool operator<(const Item& other) const;
    };

    // Lists it, and those around it, once; gives its age.
    uint64_t Enter(SortingGroup* group);
    float Nearness(const Component& component) const;
    void Collect(uint64_t group, std::vector<Renderer*>& renderers) const;

    std::vector<Item> items;
    Vector3 direction;
};

}
