#pragma once

#include "engine/scene/Component.h"

// The animals of a yard walk the same few ways and know nothing of each other. This lets what is seen of one step
// aside for those that share its parent; the animal itself stays on its way.
class HerdSpacing : public Component {
    OBJECT(HerdSpacing, Component)
public:
    void OnLateFrame() override;

private:
    Vector3 WantedShift() const;

    float room = 1;  // between two middles
    std::vector<Ref<SceneObject>> shifted;

    Vector3 shift{0};  // in the object's own space
};
