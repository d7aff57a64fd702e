/*
 * Describes the map to a nav mesh build as flat sources: first one over the whole map unless the
 * default area isn't walkable, then one per region whose tag converts to a walking area. Nothing
 * is added before the map has its nodes, so OnWake asks for CallModified once the grid is
 * initialized.
 */
#include "town/navigation/MapNavigation.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/walk/WalkSurface.h"
#include "world/map/Map.h"

FIELDS(MapNavigation, tags)
FIELDS(MapNavigation::TagConvert, SourceTag, NavigationTag)

static WalkSource GroundOver(const Map& map, RectInt cells, int area) {
    return {{map.Map2World(cells.Center()) - Vector3(0.5f, 0, 0.5f), Vector3(cells.width, 0, cells.height)}, area};
}

void MapNavigation::OnWake() { Map::OnGridInitialized.AddOnce<&MapNavigation::CallModified>(this); }

void MapNavigation::Collect(std::vector<WalkSource>& sources, const WalkSurface& surface) {
    Map* map = Map::Instance();
    // Before it has started it doesn't know where its cells lie.
    if (!map || !map->NodeAt(0)) return;
    if (surface.defaultArea != WalkArea::NotWalkable)
        sources.push_back(GroundOver(*map, RectInt::Between({}, map->Size()), surface.defaultArea));
    // A tag beyond the end of the list reads as -1, which adds no source.
    for (const Map::Region& region : map->Regions())
        if (int area = ExList::Get(tags, int(region.Tags), {.NavigationTag = -1}).NavigationTag; area >= 0)
            sources.push_back(GroundOver(*map, region.Rect, area));
}
