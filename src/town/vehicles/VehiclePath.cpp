/*
 * Gives path points a readable name and checks that a path can be driven.
 */
#include "town/vehicles/VehiclePath.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"

FIELDS(VehiclePathPoint, name, target, speed, accelerate, angleAccelerate, angleFromSpeed, useHardBreaking, hardControl,
       tolerance, limit)
FIELDS(VehiclePath, color, points, TimeForRoute)

std::string_view VehiclePathPoint::Name() const {
    // A name of blanks alone counts as none.
    if (!Trim(name).empty()) return name;
    return target ? std::string_view(target->Name()) : "Empty";
}

bool VehiclePath::IsDrivable() const {
    // The check for emptiness is needed, as all_of is true for no points.
    return !points.empty() && std::ranges::all_of(points, &VehiclePathPoint::Target);
}
