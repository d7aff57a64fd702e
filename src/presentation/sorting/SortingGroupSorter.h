#pragma once

#include "presentation/sorting/DepthSorter.h"

namespace Engine {
class SortingGroup;
}

// Sorts the first sorting group of each child, twice a second. While there are any, its object has a group around them.
class SortingGroupSorter : public DepthSorter {
    OBJECT(SortingGroupSorter, DepthSorter)
public:
    void OnChildrenChanged() override { Collect(); }

private:
    Routine Sort() override;
    void Collect();

    std::vector<Ref<SortingGroup>> childGroups;
};
