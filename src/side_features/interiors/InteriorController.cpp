#include "side_features/interiors/InteriorController.h"

#include "engine/object/Fields.h"

FIELDS(InteriorController)

int InteriorController::GetFinishedCount(const RoomData&) const { return 0; }
std::vector<const BuildStep*> InteriorController::GetNextSteps(const RoomData&) { return {}; }
