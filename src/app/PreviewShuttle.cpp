/*
 * Keeps a vehicle going for as long as it exists: without paths it is sent off again whenever it
 * is available, with paths it drives them in turn.
 */
#include "app/PreviewShuttle.h"

#include "engine/object/Fields.h"
#include "town/vehicles/Vehicle.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehiclePath.h"
#include "town/vehicles/VehicleViewController.h"

FIELDS(PreviewShuttle, paths, pause)

void PreviewShuttle::OnStart() { StartRoutine(paths.empty() ? KeepSending() : KeepSteering()); }

// The vehicle may be gone after each wait, so its Ref is tested again before every use.
Routine PreviewShuttle::KeepSending() {
    Ref<Vehicle> vehicle = GetComponent<Vehicle>();
    if (vehicle) vehicle->SummonInstant();
    while (vehicle) {
        co_await Seconds(pause);
        if (vehicle) vehicle->Send();
        while (vehicle && !vehicle->Available()) co_await NextFrame();
    }
}

Routine PreviewShuttle::KeepSteering() {
    Ref<VehicleViewController> vehicle = GetComponent<VehicleViewController>();
    for (size_t turn = 0; vehicle; turn = (turn + 1) % paths.size()) {
        // Each round begins with a jump to the first path; with 2 paths the turns are 0, 1, 0.
        if (turn == 0) VehicleController::Warp(*vehicle, paths.front());
        co_await Seconds(pause);
        if (vehicle) VehicleController::StartPath(*vehicle, paths[turn]);
        while (vehicle && vehicle->IsMove()) co_await NextFrame();
    }
}
