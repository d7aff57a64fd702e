#include "presentation/behaviours/InteriorTweenController.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "side_features/interiors/InteriorController.h"

FIELDS(InteriorTweenController)

// A step's price goes before the step is done, and a harvest changes many items in one frame.
void InteriorTweenController::OnItemUpdate(int, double) {
    if (std::exchange(isCheckPosted, true)) return;
    Delay::Call({this, [this] {
                     isCheckPosted = false;
                     Init();
                 }});
}

void InteriorTweenController::Init() {
    const bool condition = InteriorController::CanAffordStep();
    if (condition == std::exchange(isRun, condition)) return;  // a pulse under way goes on
    StopPulses();
    ResetTweens();
    if (condition) StartPulses();
}
