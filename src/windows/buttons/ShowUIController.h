#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
}

// Makes a button open the window of a class: "showUIController": { "button": "#", "Target": "ShopWindow" }.
class ShowUIController : public Component {
    OBJECT(ShowUIController, Component)
public:
    void ShowInterface();

    void OnWake() override;

private:
    Ref<Button> button;
    TypeSerialized Target;
};
