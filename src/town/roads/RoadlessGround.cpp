/*
 * Answers whether a world point lies in a rectangle of any RoadlessGround, each being listed only
 * while it is enabled.
 */
#include "town/roads/RoadlessGround.h"

#include "engine/object/Fields.h"

FIELDS(RoadlessGround, areas)

bool RoadlessGround::Covers(Vector3 point) {
    return std::ranges::any_of(existing, [point](const RoadlessGround* ground) {
        return ground && std::ranges::any_of(ground->areas, [point](const Rect& area) {
                   return area.Contains({point.x, point.z});
               });
    });
}
