#include "engine/ui/Group.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Group, alpha, grey, touchable)

void Group::SetAlpha(float value) {
    if (std::exchange(alpha, value) != value) Repaint();
}

void Group::SetGrey(bool value) {
    if (std::exchange(grey, value) != value) Repaint();
}

void Group::Apply(Appearance& appearance) const {
    appearance.alpha *= Clamp01(alpha);
    appearance.grey |= grey;
    appearance.touchable &= touchable;
}

}
