/*
 * Finds the frame when first needed and blends a property that derived classes read and write.
 */
#include "presentation/tweens/FrameTween.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(FrameTween, from, to)

Frame* FrameTween::Target() {
    if (!target) target = GetComponent<Frame>();
    return target;
}

Vector2 FrameTween::Value() { return Target() ? Read(*target) : Vector2(0); }

void FrameTween::SetValue(Vector2 value) {
    if (Target()) Write(*target, value);
}

void FrameTween::OnUpdate(float eased, bool) {
    // Half a cosine wave: 0.25 becomes about 0.15, 0.5 stays.
    SetValue(Lerp(from, to, (1 - std::cos(std::numbers::pi_v<float> * eased)) / 2));
}
