#pragma once

#include "engine/walk/NavMeshCollector.h"
#include "world/map/Node.h"

// Gives walking surfaces the map: plain ground all over it, and its authored regions on top.
class MapNavigation : public NavMeshCollector {
    OBJECT(MapNavigation, NavMeshCollector)
public:
    struct TagConvert {
        RECORD(TagConvert)
        Node::Tag SourceTag = Node::Tag::Normal;  // only for the reader: the place in the list decides
        int NavigationTag = 0;                    // the walking area; below 0 such a region adds nothing
    };

    std::vector<TagConvert> tags;  // by the number of a cell's tag

    void Collect(std::vector<WalkSource>& sources, const WalkSurface& surface) override;
    void OnWake() override;
};
