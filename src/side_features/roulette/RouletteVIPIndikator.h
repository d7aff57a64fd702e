#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

namespace Engine {
class Animator;
}
class CounterText;

// Tells on a badge that the prize is doubled.
class RouletteVIPIndikator : public Component {
    OBJECT(RouletteVIPIndikator, Component)
public:
    void Run(const Item& prize);
    void Hide();

    void OnWake() override;

private:
    Ref<CounterText> counterText;  // the one below it, unless another is named
    Ref<Animator> badge;
};
