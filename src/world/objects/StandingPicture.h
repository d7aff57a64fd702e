#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class SpriteRenderer;
}

// Fits a view's shadow and its box collider to the picture that it wakes with, so that a view needs to say no more
// than which picture that is. Either may be missing.
class StandingPicture : public Component, public IEarlyEntityView {
    OBJECT(StandingPicture, Component)
public:
    void InitEarly(EntityBase* entity, EntityData& kind) override;

private:
    void OnWake() override;
    void FitCollider(float width, float height);

    Ref<SceneObject> body;  // faces the camera, and holds the picture
    Ref<SpriteRenderer> picture, shadow;
    Vector2 shadowSize{0.84f, 0.6f};  // on the ground, in widths of the picture
    // A picture seen from the front would seem to stand at the back of a large footprint. Its foot comes this much
    // nearer, along both axes, for each cell of the shorter side beyond the first.
    float footAdvance = 0.25f;
};
