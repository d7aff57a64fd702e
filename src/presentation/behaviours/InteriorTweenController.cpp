#include "presentation/behaviours/InteriorTweenController.h"

#include "engine/object/Fields.h"
#include "side_features/interiors/InteriorController.h"

FIELDS(InteriorTweenController)

void InteriorTweenController::OnItemUpdate(int, double) { Init(); }

void InteriorTweenController::Init() {
    const bool condition = InteriorController::CanAffordStep();
    if (condition == std::exchange(isRun, condition)) return;  // a pulse under way goes on
    StopPulses();
    ResetTweens();
    if (condition) StartPulses();
}
