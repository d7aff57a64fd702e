#include "engine/ui/Bar.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

namespace Engine {

FIELDS(Bar, value, fill)

// Nothing of nothing is an empty bar.
void Bar::SetValue(float share) {
    value = std::isnan(share) ? 0 : Clamp01(share);
    if (fill) fill->SetFillAmount(value);
}

void Bar::OnEnable() {
    Widget::OnEnable();
    SetValue(value);
}

}
