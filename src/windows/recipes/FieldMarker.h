#pragma once

#include "engine/scene/Component.h"

// Shows on which field the basket and the seeds must begin: the others take nothing until that one has been served.
// The selection's marker can't, since soil and crops cover it.
class FieldMarker : public Component {
    OBJECT(FieldMarker, Component)
public:
    void OnLateFrame() override;

private:
    Ref<SceneObject> marker;
};
