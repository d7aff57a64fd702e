#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Image;
}
class FloatLinearTweener;

// Fades an image between nothing and its authored alpha; one that is authored as switched off begins hidden.
// Image and tweener are those of its own object unless data names others.
class ShowHidePanel : public Component {
    OBJECT(ShowHidePanel, Component)
public:
    // A fade to nothing has ended.
    Event<> OnHidden;

    // In alpha a second.
    void SetVisible(bool isVisible, float speed);

    void OnWake() override { Prepare(); }

private:
    void Prepare();
    void FinishHiding();

    Ref<Engine::Image> Image;
    Ref<FloatLinearTweener> Alpha;
    std::optional<float> visibleAlpha;
};
