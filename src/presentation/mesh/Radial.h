#pragma once

#include "engine/ui/MeshModifier.h"

// Replaces a graphic by an authored strip, a fan or a part of a ring, with the graphic's picture along it.
class Radial : public MeshModifier {
    OBJECT(Radial, MeshModifier)
public:
    static Vector2 UVLerp(Vector2 min, Vector2 size, Vector2 normalized) { return min + normalized * size; }
    // The direction at a share of the angle.
    Vector3 GetOffset(float t) const;

    void Modify(Geometry& geometry) override;

private:
    // In pairs across the strip: shares of the graphic's box, and of its picture.
    std::vector<Vector2> normalizedPos, normalizedUV;

    // What the pairs were worked out from; the strip doesn't go by these.
    int Segments = 5, ExtraSizeSegments = 0;
    bool RectangleEdges = false, Normalize = false;
    float AngleStart = 0, Angle = 45, Offset = 0, UVPower = 1;
};
