#pragma once

#include "engine/ui/PointerEvent.h"

namespace Engine {
class Image;
}

// A tap shows or hides its check mark.
class CheckBoxButton : public Component, public IClickHandler {
    OBJECT(CheckBoxButton, Component)
public:
    // Only for taps.
    Event<bool> OnChange;

    bool Active() const;
    void SetActive(bool value);

    void OnPointerClick(PointerEvent&) override;

private:
    Ref<Image> checkImage;
};
