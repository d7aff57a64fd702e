#include "engine/ui/LineLayout.h"

#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(LineLayout, spacing, fill)
FIELDS(Row)
FIELDS(Column)

void LineLayout::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    auto join = [&](float& total, float more) { total = axis == along ? total + more : std::max(total, more); };
    LayoutSize total;
    for (Frame* member : Members()) {
        LayoutSize wish = Layout::Wish(*member, axis);
        join(total.min, wish.min);
        join(total.preferred, wish.preferred);
        join(total.flexible, wish.flexible);
    }
    float gaps = Padding().Sum()[axis];
    if (axis == along && !Members().empty()) gaps += spacing * float(Members().size() - 1);
    Report(axis, {total.min + gaps, total.preferred + gaps, total.flexible});
}

void LineLayout::Arrange(Axis axis) { axis == along ? ArrangeAlong() : ArrangeAcross(axis); }

void LineLayout::ArrangeAlong() {
    LayoutSize total = *ContentSize(along);
    float size = GetFrame().Size()[along];
    float granted = total.preferred > total.min ? Clamp01((size - total.min) / (total.preferred - total.min)) : 1;
    float spare = std::max(size - total.preferred, 0.f);
    float share = total.flexible > 0 ? spare / total.flexible : 0;
    float used = Lerp(total.min, total.preferred, granted) + share * total.flexible;

    float start = StartOffset(along, used - Padding().Sum()[along]);
    for (Frame* member : Members()) {
        LayoutSize wish = Layout::Wish(*member, along);
        float length = Lerp(wish.min, wish.preferred, granted) + share * wish.flexible;
        Place(*member, along, start, length);
        start += length + spacing;
    }
}

void LineLayout::ArrangeAcross(Axis axis) {
    float room = Room(axis);
    for (Frame* member : Members()) {
        LayoutSize wish = Layout::Wish(*member, axis);
        float length = fill ? room : Clamp(room, wish.min, wish.flexible > 0 ? INFINITY : wish.preferred);
        Place(*member, axis, StartOffset(axis, length), length);
    }
}

}
