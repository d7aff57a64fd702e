#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Makes its frame as large as its content prefers: a plate around a title, a list as long as its rows.
class Fitter : public Widget {
    OBJECT(Fitter, Widget)
public:
    // For the layout, before the object's group arranges.
    void Fit(Axis axis);

private:
    bool width = false, height = false;
};

}
