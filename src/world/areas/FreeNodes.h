#pragma once

class Node;

// For each area the nodes that nothing covers or hides, in no order. A drag changes them at every cell that it
// crosses, so a change neither searches nor allocates. An index without a list is passed over.
class FreeNodes {
public:
    void Reset(size_t areaCount, size_t nodeCount);
    // A node is in one list at most.
    void Add(int area, Node& node);
    void Remove(int area, Node& node);
    std::span<Node* const> Of(int area) const;

private:
    struct Place {
        int area = -1;
        size_t inList = 0;
    };

    std::vector<std::vector<Node*>> lists;
    std::vector<Place> places;  // by the node's index
};
