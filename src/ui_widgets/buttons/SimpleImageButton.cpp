/*
 * Sets a list entry's action and picture, then runs the plain Init last.
 */
#include "ui_widgets/buttons/SimpleImageButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(SimpleImageButton, image)

void SimpleImageButton::Init(Callback<> onClick, Sprite* sprite) {
    Listen(std::move(onClick));
    if (image) image->SetSprite(sprite);
    Init();
}
