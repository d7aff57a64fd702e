#pragma once

#include "engine/scene/Component.h"

// Undoes the stretching of a tent for one of its decorations, such as a rope or a sign.
class TentTapeViewController : public Component {
    OBJECT(TentTapeViewController, Component)
public:
    enum class Axis { X, Y, Z };

    // The tent's size along one axis decides the scale along another.
    struct ScalePair {
        RECORD(ScalePair)
        Axis scaleAxis = Axis::X, forAxis = Axis::X;
    };

    // An axis along which the tent has no size is left out.
    void SetScale(Vector3 size);

private:
    float defaultScale = 2;
    std::vector<ScalePair> _scalePair;
    bool fixScale = false;  // one scale for all axes, by the tent's longest
};
ENUM(TentTapeViewController::Axis, X, Y, Z)
