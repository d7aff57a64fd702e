#pragma once

#include "entities/construction/SiteSounds.h"
#include "entities/repair/RepairableViewModeController.h"

namespace Tent {
class TentSpawner;
}

// Also puts a scaffold around its entity, from the start of the repair until it is repaired. The scaffold's events
// bring in the delayed modes.
class RepairableViewController : public RepairableViewModeController, public SiteSounds {
    OBJECT(RepairableViewController, RepairableViewModeController)
public:
    void SubInit() override;
    void CheckState(bool fromAnimation) override;
    void OnRepaired(EntityBase& entity) override;
    void SetTentMode();

protected:
    bool IsAnimated() const override;

private:
    void PlayStart(EntityBase& entity, int64_t /*finishTime*/);

    Ref<Tent::TentSpawner> tent;
};
