/*
 * Sets copies of a fence around the owning area, one side after the other, unless children are
 * there already. Each side is cut into equal pieces.
 */
#include "world/areas/visuals/AreaPrefabBorders.h"

#include "engine/object/Fields.h"
#include "world/areas/Area.h"
#include "world/areas/visuals/AreaBorderBase.h"

FIELDS(AreaPrefabBorders, Part, MoveInsideDistance)

void AreaPrefabBorders::PlaceMissingFence() {
    auto* fence = dynamic_cast<AreaBorderFence*>(Part.Get());
    // The negated comparison refuses a NaN Gap as well as zero and negative ones, all of which
    // would spoil the division below.
    if (!fence || !Owner || !(fence->Gap > 0) || !GetObject().Children().empty()) return;

    // Clockwise, so that each side begins at the corner of its own number.
    const Vector3 reach = Owner->Size * 0.5f - MoveInsideDistance;
    const Vector3 corners[] = {
        {-reach.x, 0, reach.z}, {reach.x, 0, reach.z}, {reach.x, 0, -reach.z}, {-reach.x, 0, -reach.z}};
    for (int side = 0; side < 4; ++side) {
        const Vector3 start = Owner->Center() + corners[side], way = corners[(side + 1) % 4] - corners[side];
        // The step follows from the whole count, so the last piece ends at the corner. A side of 6
        // with a Gap of 1.5 gets 4 pieces, and one of 0.3 still gets 1.
        const int count = std::max(1, RoundTo(glm::length(way) / fence->Gap));
        const Vector3 step = way / float(count);
        for (int i = 0; i < count; ++i)
            Instantiate(*fence, &GetObject())
                .Span(AreaBorderBase::Side(side), start + step * float(i), start + step * float(i + 1));
    }
}
