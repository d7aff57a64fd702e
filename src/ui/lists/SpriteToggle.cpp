/*
 * Keeps the state even while there is no image; a missing passive picture is what selects fading
 * to half opacity over swapping sprites.
 */
#include "ui/lists/SpriteToggle.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(SpriteToggle, activeSprite, passiveSprite, image, _isCheced)

void SpriteToggle::SetActive(bool value) {
    _isCheced = value;
    if (!image) return;
    if (passiveSprite) image->SetSprite(value ? activeSprite : passiveSprite);
    else image->SetColor(Color::White.WithAlpha(value ? 1 : 0.5f));
}
