/*
 * Passes changes on to layout and canvas, and keeps the frame it has once looked up.
 */
#include "engine/ui/Widget.h"

#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(Widget)

Frame& Widget::GetFrame() const {
    if (!frame) frame = &Frame::Of(GetObject());
    return *frame;
}

void Widget::OnMemberAnimated() {
    // An animated member may alter the size too.
    Layout::Mark(GetObject());
    Repaint();
}

void Widget::MarkTreeChanged() {
    if (IsActiveAndEnabled()) GetFrame();
    Layout::Mark(GetObject());
    Canvas::MarkTreeChanged(GetObject());
}

}
