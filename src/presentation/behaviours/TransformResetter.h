#pragma once

#include "engine/scene/Component.h"

// Whenever its object is shown, puts it back as it stood when it woke.
class TransformResetter : public Component {
    OBJECT(TransformResetter, Component)
public:
    bool ResetPosition = false, ResetRotation = false, ResetScale = false;

    void OnWake() override;
    void OnEnable() override;

private:
    Vector3 startPosition, startScale;
    Quaternion startRotation;
};
