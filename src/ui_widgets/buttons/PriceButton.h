#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Text;
}
class ModeSwitcher;

// A button's face that shows a price, or that there is none.
class PriceButton : public Component {
    OBJECT(PriceButton, Component)
public:
    enum class Modes : uint8_t { Free, Price };

    Modes Mode() const;
    void SetMode(Modes value);
    void SetPrice(int value);
    Button& GetButton() const;

private:
    Ref<ModeSwitcher> mode;
    Ref<Text> price;
    Ref<Button> button;
};
ENUM(PriceButton::Modes, Free, Price)
