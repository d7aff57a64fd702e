#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Image;
class Material;
class Sprite;
}
class ModeSwitcher;

// What a tourist wishes to see.
class UITouristCenterItemIcon : public GUIItem {
    OBJECT(UITouristCenterItemIcon, GUIItem)
public:
    // Not yet seen; he is there or on his way; his time there runs though it counts as seen; seen.
    enum class Mode { Open, Visited, Leaving, Seen };

    using GUIItem::Init;
    void Init(Sprite* sprite, Mode mode);

private:
    Ref<Image> icon;
    Ref<ModeSwitcher> modes;
    Ref<Material> defaultMaterial;
};
