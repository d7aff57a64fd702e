#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/Widget.h"

namespace Engine {

class ScrollView;

// Shows by a handle in its frame which part of a list is in view, and can be dragged. It runs along its longer side.
// The handle hides while everything is in view.
class ScrollBar : public Widget, public IDragHandler {
    OBJECT(ScrollBar, Widget)
public:
    void OnDrag(PointerEvent& event) override;
    bool TakesTouches() const override;
    void OnResized() override { Follow(); }
    void OnStart() override;

private:
    Axis Along() const { return GetFrame().Size().x > GetFrame().Size().y ? AxisX : AxisY; }
    // As a share of the bar.
    float HandleLength() const;
    void Follow();

    Ref<ScrollView> view;
    Ref<Frame> handle;
};

}
