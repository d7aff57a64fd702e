/*
 * Copies one set of sprites and colours onto the renderers of a character once it has loaded; a
 * part that isn't there is skipped.
 */
#include "town/units/PersonLook.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(PersonLook, head, hat, skin, top, bottom, wearsDress, headPart, hatPart, shirt, dress, skinParts, topParts,
       bottomParts)

static void TintAll(std::span<const Ref<SpriteRenderer>> parts, Color color) {
    for (SpriteRenderer* part : parts)
        if (part) part->SetColor(color);
}

void PersonLook::OnLoaded() {
    if (headPart) headPart->SetSprite(head);
    if (hatPart) hatPart->SetSprite(hat);
    // Shirt and dress share one flag, so they never show together.
    if (shirt) shirt->SetActive(!wearsDress);
    if (dress) dress->SetActive(wearsDress);
    TintAll(skinParts, skin);
    TintAll(topParts, top);
    TintAll(bottomParts, bottom);
}
