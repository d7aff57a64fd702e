#pragma once

#include "engine/scene/Component.h"

class VehiclePath;

// Stands in for the owner of a vehicle that is shown alone: it keeps the vehicle on its object going out and back.
class PreviewShuttle : public Component {
    OBJECT(PreviewShuttle, Component)
public:
    void OnStart() override;

private:
    Routine KeepSending();
    Routine KeepSteering();

    std::vector<Ref<VehiclePath>> paths;  // for a steered one, driven in turn
    float pause = 1;                      // seconds
};
