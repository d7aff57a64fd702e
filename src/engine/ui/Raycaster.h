#pragma once

#include "engine/ui/PointerEvent.h"

namespace Engine {

// Tells the event system what lies under a point of the screen.
class Raycaster : public Component {
    OBJECT(Raycaster, Component)
public:
    // Those that are running.
    static const std::vector<Raycaster*>& All();

    // Appends its hits. The list is its own, so an override may filter all of it.
    virtual void Raycast(const PointerEvent& pointer, std::vector<RaycastResult>& results) = 0;

    void OnEnable() override;
    void OnDisable() override;
};

}
