/*
 * Declares a component that joins an icon to two arrow buttons, whose presses run the callbacks
 * given to Init.
 */
#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}

// A subcategory's icon between two arrows.
class ShopSubCategoryItem : public Component {
    OBJECT(ShopSubCategoryItem, Component)
public:
    void Init(Sprite* icon, Callback<> onNext, Callback<> onPrev);
    void ElementsActive(bool shown);
    Button* NextButton() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Button> next, prev;
    // The mask may be absent; otherwise ElementsActive switches it along with the object.
    Ref<Image> image, mask;

    Callback<> onClickNext, onClickPrev;
};
