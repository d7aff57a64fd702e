#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Image;
class Sprite;
}

// Beside the shop's window. A pulled row soon stays behind the finger; its picture goes on, until the thing itself
// appears on the map.
class CarriedPicture : public Component {
    OBJECT(CarriedPicture, Component)
public:
    void Show(Sprite* sprite, Vector2 screenPoint);
    void Hide();

    void OnDisable() override { Hide(); }

private:
    Ref<Image> picture;
};
