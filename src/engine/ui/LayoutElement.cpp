#include "engine/ui/LayoutElement.h"

#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(LayoutElement, ignore, minWidth, minHeight, width, height, flexibleWidth, flexibleHeight)

void LayoutElement::SetIgnored(bool value) {
    if (std::exchange(ignore, value) != value) Layout::Mark(GetObject());
}

void LayoutElement::Set(float& member, float value) {
    if (std::exchange(member, value) != value) Layout::Mark(GetObject());
}

LayoutSize LayoutElement::Overrule(Axis axis, LayoutSize size) const {
    if (float preferred = Preferred(axis); preferred >= 0)
        size = {std::min(size.min, preferred), preferred, size.flexible};
    if (float min = Min(axis); min >= 0) size.min = min;
    if (float flexible = Flexible(axis); flexible >= 0) size.flexible = flexible;
    return size;
}

}
