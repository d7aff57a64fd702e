/*
 * Chooses an icon when the view is bound to its entity and puts it on TargetImage, if there is
 * one.
 */
#include "entities/repair/SetIconAsSprite.h"

#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "entities/construction/EntityBuilder.h"
#include "state/entities/EntityData.h"

FIELDS(SetIconAsSprite, TargetImage)
METHODS(SetIconAsSprite, SetFlip)

void SetIconAsSprite::Init(EntityBase* entity, EntityData& kind) {
    // The cast gives null for other entities and for none at all; then, as for a site without a
    // building, the kind's own icon is taken.
    auto* site = dynamic_cast<EntityBuilder*>(entity);
    const EntityData* toBeBuilt = site ? site->Entity() : nullptr;
    SetImage((toBeBuilt ? *toBeBuilt : kind).icon);
}

void SetIconAsSprite::SetImage(Sprite* sprite) {
    if (TargetImage) TargetImage->SetSprite(sprite);
}

void SetIconAsSprite::SetFlip(bool flipped) {
    // Sets the whole scale, so an authored one gives way to 1.
    if (TargetImage) TargetImage->GetObject().SetLocalScale({flipped ? -1 : 1, 1, 1});
}
