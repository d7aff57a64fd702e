#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}
class ModeSwitcher;

// One of the variants to choose from.
class ItemVariantButton : public GUIItem {
    OBJECT(ItemVariantButton, GUIItem)
public:
    using GUIItem::Init;
    void Init(Callback<> onClick, Sprite* icon, bool isSelected);

    void OnDisable() override;

private:
    enum class Look { Selected, Normal, Hidden };

    Ref<Button> button;  // its own object's, unless another is named
    Ref<ModeSwitcher> buttonMode;
    Ref<Image> preview;
};
