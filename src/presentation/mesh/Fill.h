#pragma once

#include "engine/ui/MeshModifier.h"

namespace Engine {
class Image;
}

// Stretches the outermost pixels of an image over the rest of the screen.
class Fill : public MeshModifier {
    OBJECT(Fill, MeshModifier)
public:
    void Modify(Geometry& geometry) override;

    void OnWake() override;
    void OnFrame() override;

private:
    void AddRect(Geometry& geometry, Vector2 min, Vector2 max, Vector2 uvMin, Vector2 uvMax) const;
    void AddRect(Geometry& geometry, Vector2 min, Vector2 max, Vector2 uv) const;
    // In its own space; none without a border.
    std::optional<Rect> Covered();

    Ref<Frame> Border;  // what is to be covered; without one, its canvas
    Ref<Image> OwnerImage;
    float Borders = 100;  // the world units that it may move before it is built anew; its margin grows with them

    Vector3 currentPos;
};
