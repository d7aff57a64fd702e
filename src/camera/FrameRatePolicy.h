#pragma once

#include "engine/object/Routine.h"
#include "engine/object/Type.h"

// Spares the battery: the frame rate is highest under the finger and sinks while nobody touches the screen,
// unless the player has chosen a fixed one. A base of GameCamera, which sees every touch.
class FrameRatePolicy {
public:
    // Below 1 for the dynamic rate. It is kept among the device's preferences.
    int TargetFPS() const { return targetFPS; }
    void SetTargetFPS(int value);
    bool IsFPSDynamic() const { return targetFPS < 1; }

    // A press has begun or ended.
    void SetFPS(bool pressed);
    void SetFPSMax();
    // Begins to sink, unless the interface is blocked.
    void SetFPSMin();

protected:
    void DynamicFPSInit(Component& routineHost);

    int FPS_Max = 60, FPS_Mid = 45, FPS_Min = 60;

private:
    Routine SetFPSRoutine();

    int targetFPS = -1;
    Ref<Component> host;
    RoutineHandle decay;
};
