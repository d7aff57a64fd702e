#pragma once

#include "engine/scene/Component.h"
#include "presentation/behaviours/IDisableInGUI.h"

// Keeps sorting orders in step with depth while it is enabled: a thousand orders to a unit, the nearer on top.
// The main camera's direction is taken once at each enabling, as soon as there is one.
class DepthSorter : public Component, public IDisableInGUI {
    OBJECT(DepthSorter, Component)
public:
    void OnEnable() override { StartRoutine(sortingRoutine, Sort()); }
    void OnDisable() override { sortingRoutine.Stop(); }

protected:
    Routine WaitForCamera();
    int OrderOf(Vector3 offset) const { return RoundTo(glm::dot(towardViewer, offset)); }

private:
    virtual Routine Sort() = 0;

    RoutineHandle sortingRoutine;
    Vector3 towardViewer;
};
