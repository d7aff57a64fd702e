#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Image;
}

// One choice of a frame rate, ticked while it is the camera's.
class FPSSetButton : public Component {
    OBJECT(FPSSetButton, Component)
public:
    void ApplyFPS();
    void RefreshTick();

    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline std::vector<Ref<FPSSetButton>> activeButtons;

    Ref<Engine::Button> Button;  // the one on its own object, unless another is named
    int TargetFPS = -1;          // below 1, the rate follows the touches
    Ref<Image> ActiveMark;
};
