/*
 * Passes a picture on to each listed renderer, skipping missing ones; null is passed on too.
 */
#include "presentation/switching/SpriteSetter.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(SpriteSetter, sprites)
METHODS(SpriteSetter, Set)

void SpriteSetter::Set(Sprite* sprite) {
    for (SpriteRenderer* renderer : sprites)
        if (renderer) renderer->SetSprite(sprite);
}
