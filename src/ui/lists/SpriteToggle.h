#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Image;
class Sprite;
}

// A mark that is on or off: by two pictures, or by one that fades.
class SpriteToggle : public GUIItem {
    OBJECT(SpriteToggle, GUIItem)
public:
    bool Active() const { return _isCheced; }
    void SetActive(bool value);

private:
    Ref<Sprite> activeSprite, passiveSprite;
    Ref<Image> image;
    bool _isCheced = true;
};
