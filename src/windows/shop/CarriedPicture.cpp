/*
 * Shows a sprite at a screen point, converted into world space through the frame, until it is
 * hidden.
 */
#include "windows/shop/CarriedPicture.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"

FIELDS(CarriedPicture, picture)

void CarriedPicture::Show(Sprite* sprite, Vector2 screenPoint) {
    picture->SetSprite(sprite);
    picture->GetObject().SetActive(true);
    // If the point can't be converted, the picture stays where it was.
    if (auto point = Frame::Of(GetObject()).ScreenToWorld(screenPoint)) picture->GetObject().SetPosition(*point);
}

void CarriedPicture::Hide() {
    if (picture) picture->GetObject().SetActive(false);
}
