#include "engine/ui/Mask.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Mask)

void Mask::Apply(Appearance& appearance) const {
    Rect own = GetFrame().ScreenRect(), outer = appearance.clip.value_or(own);
    Vector2 min = glm::max(own.Min(), outer.Min());
    appearance.clip = Rect::Between(min, glm::max(min, glm::min(own.Max(), outer.Max())));
}

}
