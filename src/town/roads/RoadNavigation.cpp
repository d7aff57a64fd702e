/*
 * Merges equal neighbouring cells of each map row into flat pieces for the walking surfaces, each
 * with the area that the MapNavigation beside it sets for the tag.
 */
#include "town/roads/RoadNavigation.h"

#include "engine/object/Fields.h"
#include "town/navigation/MapNavigation.h"
#include "town/roads/RoadBase.h"
#include "world/map/Map.h"

FIELDS(RoadNavigation)

void RoadNavigation::OnWake() { RoadBase::OnTagsChanged.AddOnce<&RoadNavigation::CallModified>(this); }

// A piece for each row of equal cells.
void RoadNavigation::Collect(std::vector<WalkSource>& sources, const WalkSurface&) {
    Map* map = Map::Instance();
    const auto* ground = GetComponent<MapNavigation>();
    if (!map || !ground) return;
    for (int y = 0; y < map->Size().y; ++y)
        for (int x = 0, end; x < map->Size().x; x = end) {
            const Node* first = map->NodeAt(x, y);
            if (!first) return;
            for (end = x + 1; end < map->Size().x && map->NodeAt(end, y)->Tags() == first->Tags();) ++end;
            auto tag = size_t(first->Tags());
            if (first->Tags() == Node::Tag::Normal || tag >= ground->tags.size()) continue;
            // Cells 2 to 4 give x = 2 and end = 5: the middle is (2 + 5 - 1) / 2 = 3, the length
            // 3. A negative area leaves the run out.
            if (int area = ground->tags[tag].NavigationTag; area >= 0)
                sources.push_back({{map->Map2World(Vector2(x + end - 1, 2 * y) * 0.5f), Vector3(end - x, 0, 1)}, area});
        }
}
