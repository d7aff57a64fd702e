/*
 * Puts a progress on whichever pictures the bubble has, and shows it; the sprite goes through the
 * base class first.
 */
#include "camera/bubbles/BubbleFill.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(BubbleFill)

void BubbleFill::Set(Sprite* sprite, float progress) {
    Set(sprite, SpriteMode::Normal);
    Set(progress);
}

void BubbleFill::Set(float progress) {
    if (iconGui) iconGui->SetFillAmount(progress);
    if (icon) {
        icon->SetDrawMode(SpriteDrawMode::Sliced);
        // Clamped here, so the width stays within one unit; the height is kept.
        icon->SetSize({Clamp01(progress), icon->Size().y});
    }
    Show();
}
