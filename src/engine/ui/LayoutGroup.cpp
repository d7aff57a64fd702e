#include "engine/ui/LayoutGroup.h"

#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutElement.h"

namespace Engine {

FIELDS(LayoutGroup, padding, align)

void LayoutGroup::Measure(Axis axis) {
    if (axis != AxisX) return;
    members.clear();
    for (SceneObject* child : GetObject().Children()) {
        auto* frame = child->IsActive() ? child->GetComponent<Frame>() : nullptr;
        auto* element = frame ? child->GetComponent<LayoutElement>() : nullptr;
        if (frame && !(element && element->IsEnabled() && element->IsIgnored())) members.push_back(frame);
    }
}

float LayoutGroup::StartOffset(Axis axis, float length) const {
    return padding.Leading()[axis] + (Room(axis) - length) * Alignment(axis);
}

void LayoutGroup::Place(Frame& member, Axis axis, float start, float length) {
    member.SetLaidOutSize(axis, length);
    member.SetLaidOutInset(axis, start);
}

}
