#pragma once

#include "ui/pointers/FloatingElement.h"

namespace Engine {
class ParticleSystem;
}

// A sparkling rectangle around a widget, or around what is seen of a thing's box.
class FloatingFrame : public FloatingElement {
    OBJECT(FloatingFrame, FloatingElement)
public:
    Vector4 Padding{};  // left, bottom, right, top

    void SetMode(bool arrowOn, bool handOn);
    // Where on the edge its arrow stands: 0 at the top, 90 on the left.
    void SetRotation(float angle);

protected:
    void OnUpdate(const TargetElement& left, const TargetElement& right, float mix) override;

private:
    using Corners = std::array<Vector3, 8>;

    Rect GetSizeAndPos(const TargetElement& entry) const;
    static Corners ListBounds(Vector3 center, Vector3 extents, const Matrix& toWorld = Matrix(1));
    Rect GetScreenBounds(const Corners& points) const;
    Vector2 WorldToGUIPoint(Vector3 point) const;

    Ref<Frame> sizeTransform, arrowRotation, hand;
    Ref<ParticleSystem> part;
};
