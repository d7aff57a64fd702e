/*
 * Lays a flat sprite over each authored area and over each map region whose tags are listed. The
 * regions wait for the grid if it isn't there at the start.
 */
#include "world/scenery/GroundCover.h"

#include "engine/object/Fields.h"
#include "world/map/Map.h"

FIELDS(GroundCover, areas, regionsOf, overhang, sprite, drawMode, sortingOrder)

void GroundCover::OnStart() {
    for (const Rect& area : areas) Cover(area);
    if (Map* map = Map::Instance(); map && map->NodeAt(0)) CoverRegions(map->Center(), map->Size().x, map->Size().y);
    else Map::OnGridInitialized.AddOnce<&GroundCover::CoverRegions>(this);
}

void GroundCover::CoverRegions(Vector3, int, int) {
    const Map& map = *Map::Instance();
    for (const Map::Region& region : map.Regions()) {
        if (std::ranges::count(regionsOf, region.Tags) == 0) continue;
        // Half a cell back from the first cell lies the region's corner: cell 4 begins at 3.5.
        const Vector3 corner = map.Map2World(Vector2(region.Rect.Min()) - 0.5f);
        Cover({corner.x, corner.z, float(region.Rect.width), float(region.Rect.height)});
    }
}

void GroundCover::Cover(Rect area) {
    SceneObject& piece = SceneObject::Create("piece", &GetObject());
    piece.SetPosition({area.Center().x, 0, area.Center().y});
    // Tips the upright sprite onto the ground, so that its height runs along the world's z.
    piece.SetLocalEuler({90, 0, 0});
    auto& picture = piece.AddComponent<SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.SetDrawMode(drawMode);
    // The overhang counts on both sides: 0.5 makes a width of 4 into 5.
    picture.SetSize(area.Size() + 2 * overhang);
    picture.SetSortingLayer(SortingLayer::Ground);
    picture.SetSortingOrder(sortingOrder);
}
