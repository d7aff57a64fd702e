#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// Shows the icon of its entity's kind; on a construction site, that of the building to come.
class SetIconAsSprite : public Component, public IEntityView {
    OBJECT(SetIconAsSprite, Component)
public:
    Ref<SpriteRenderer> TargetImage;

    void Init(EntityBase* entity, EntityData& kind) override;
    void SetImage(Sprite* sprite);
    void SetFlip(bool flipped);
};
