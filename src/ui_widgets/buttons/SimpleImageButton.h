/*
 * A list entry with a picture and one action.
 */
#pragma once

#include "ui_widgets/buttons/SimpleButton.h"

namespace Engine {
class Image;
class Sprite;
}

class SimpleImageButton : public SimpleButton {
    OBJECT(SimpleImageButton, SimpleButton)
public:
    using GUIItem::Init;
    /* The using above keeps the plain Init visible, which this overload would hide. */
    void Init(Callback<> onClick, Sprite* sprite);

private:
    Ref<Image> image;
};
