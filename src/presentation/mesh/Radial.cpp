/*
 * Measures the graphic's box and picture, throws its mesh away and lays the authored pairs into
 * those measures.
 */
#include "presentation/mesh/Radial.h"

#include "engine/object/Fields.h"
#include "presentation/mesh/TriangleList.h"

FIELDS(Radial, normalizedPos, normalizedUV, Segments, ExtraSizeSegments, RectangleEdges, Normalize, AngleStart, Angle,
       Offset, UVPower)

Vector3 Radial::GetOffset(float t) const {
    const float radians = glm::radians(AngleStart + Angle * t);
    return {std::cos(radians), std::sin(radians), 0};
}

void Radial::Modify(Geometry& geometry) {
    const TriangleList::Extent box = TriangleList::Positions(geometry), picture = TriangleList::Uvs(geometry);
    // Read before Clear, which takes the vertices away.
    const Color32 color = geometry.vertices[geometry.indices[0]].color;
    geometry.Clear();

    // 7 positions and 9 uvs give 6 points: the shorter list counts, without an odd last one.
    const size_t inWholePairs = std::min(normalizedPos.size(), normalizedUV.size()) / 2 * 2;
    for (size_t i = 0; i < inWholePairs; ++i)
        geometry.vertices.push_back({Vector3(box.min + box.Size() * normalizedPos[i], 0),
                                     UVLerp(picture.min, picture.Size(), normalizedUV[i]), color});
    // Joins each pair to the one before: n = 4 gives the triangles 1, 2, 3 and 2, 1, 0.
    for (uint32_t n = 4; n <= inWholePairs; n += 2)
        geometry.indices.insert(geometry.indices.end(), {n - 3, n - 2, n - 1, n - 2, n - 3, n - 4});
}
