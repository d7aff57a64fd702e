#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"

class RoadBase;

// A handle at the last point of the road that is being edited. Pulled along, it lays points under the finger.
class RoadFlag : public Component {
    OBJECT(RoadFlag, Component)
public:
    void MoveToCenter();
    void MoveToDefault();

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

    RoadBase& Road();
    void Drag();
    void EndDrag();
    // Whatever hangs before or behind it.
    bool IsUnderPointer() const;
    Routine DragRoutine();
    void LayUpTo(Vector3 point);

    Ref<RoadBase> road;       // unless authored: the one above it
    Vector3 defaultPosition;  // from the point's centre

    Vector3 lastMousePosition;
    bool isPulled = false;
    Listening heard{this}, heardInPull{this};
};
