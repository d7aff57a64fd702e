#pragma once

#include "engine/object/Enum.h"

namespace Engine {

// Data may store these by number, so their order is fixed.
// clang-format off
enum class EaseType {
    EaseInQuad, EaseOutQuad, EaseInOutQuad,
    EaseInCubic, EaseOutCubic, EaseInOutCubic,
    EaseInQuart, EaseOutQuart, EaseInOutQuart,
    EaseInQuint, EaseOutQuint, EaseInOutQuint,
    EaseInSine, EaseOutSine, EaseInOutSine,
    EaseInExpo, EaseOutExpo, EaseInOutExpo,
    EaseInCirc, EaseOutCirc, EaseInOutCirc,
    Linear, Spring,
    EaseInBounce, EaseOutBounce, EaseInOutBounce,
    EaseInBack, EaseOutBack, EaseInOutBack,
    EaseInElastic, EaseOutElastic, EaseInOutElastic,
    Punch  // swings out and comes back to where it began
};
// clang-format on
ENUM(EaseType, EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic, EaseInQuart,
     EaseOutQuart, EaseInOutQuart, EaseInQuint, EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine, EaseInOutSine,
     EaseInExpo, EaseOutExpo, EaseInOutExpo, EaseInCirc, EaseOutCirc, EaseInOutCirc, Linear, Spring, EaseInBounce,
     EaseOutBounce, EaseInOutBounce, EaseInBack, EaseOutBack, EaseInOutBack, EaseInElastic, EaseOutElastic,
     EaseInOutElastic, Punch)

// The share of the way at a progress, which is clamped to 0..1. Both ends are exact; between them some overshoot.
float Ease(EaseType type, float progress);

template <class T> T Ease(EaseType type, const T& start, const std::type_identity_t<T>& end, float progress) {
    static_assert(!std::is_integral_v<T>, "Ease real numbers, and round the result");
    return start + (end - start) * Ease(type, progress);
}

}
