/*
 * Computes easing curves from a small set of slow-start shapes. Ease settles the ends and the
 * special types itself, and picks a shape and one of its three forms for the rest by arithmetic on
 * the enumeration, so the order of `shapes` must follow that of EaseType.
 */
#include "engine/anim/Easing.h"

namespace Engine {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Overshoot = 1.70158f;
constexpr float SwingPeriod = 0.3f;

// Each family is given by its slow start; the other two forms mirror that.
using Shape = float (*)(float);

template <int Power> float Polynomial(float t) { return std::pow(t, float(Power)); }
float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
// At 0 this is still about 0.001; Ease answers both ends itself, so the jump is hidden there.
float Expo(float t) { return std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
float BackBy(float overshoot, float t) { return t * t * ((overshoot + 1) * t - overshoot); }
float Back(float t) { return BackBy(Overshoot, t); }
float Elastic(float t) { return Expo(t) * std::cos((1 - t) * 2 * Pi / SwingPeriod); }

// Four parabolas, run backwards: `fall` goes from 2.75 down to 0, through hops that peak at 1/64,
// 1/16, 1/4 and at last 1.
float Bounce(float t) {
    float fall = (1 - t) * 2.75f;
    auto hop = [&](float middle, float top) { return top - (fall - middle) * (fall - middle); };
    return fall < 1      ? hop(0, 1)
           : fall < 2    ? hop(1.5f, 0.25f)
           : fall < 2.5f ? hop(2.25f, 0.0625f)
                         : hop(2.625f, 0.015625f);
}

float Spring(float t) {
    return (std::sin(t * Pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
}

// For the square, 0.25 gives 0.125 and 0.75 gives 0.875.
float InOut(Shape shape, float t) { return t < 0.5f ? shape(2 * t) / 2 : 1 - shape(2 - 2 * t) / 2; }

// The forms follow each other in the enumeration: in, out, in and out.
float Formed(Shape shape, int form, float t) {
    return form == 0 ? shape(t) : form == 1 ? 1 - shape(1 - t) : InOut(shape, t);
}

}

float Ease(EaseType type, float t) {
    // Written this way round, it also catches NaN.
    if (!(t > 0)) return 0;
    if (t >= 1) return type == EaseType::Punch ? 0 : 1;
    switch (type) {
    case EaseType::Linear: return t;
    case EaseType::Spring: return Spring(t);
    case EaseType::Punch: return std::exp2(-10 * t) * std::sin(t * 2 * Pi / SwingPeriod);
    // Each half is half as high, so it swings further to overshoot by the same tenth.
    case EaseType::EaseInOutBack: return InOut([](float half) { return BackBy(Overshoot * 1.525f, half); }, t);
    default: break;
    }
    static constexpr Shape shapes[] = {Polynomial<2>, Polynomial<3>, Polynomial<4>, Polynomial<5>, Sine,
                                       Expo,          Circ,          Bounce,        Back,          Elastic};
    // Linear and Spring sit between the families and are skipped: EaseOutBounce is 24, so its
    // place is 22, which is shape 7 in form 1. A number outside the enumeration falls back to a
    // straight line.
    size_t place = size_t(type) - (type > EaseType::Spring ? 2 : 0);
    return place / 3 < std::size(shapes) ? Formed(shapes[place / 3], int(place % 3), t) : t;
}

}
