#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class ComponentMapObjectData;
class ComponentRepairableData;
class ModeSwitcher;

// In the view of an entity with ComponentRepairable: shows the repair's state as a mode, and until it is repaired
// takes the taps that start it, show its progress and finish it.
class RepairableViewModeController : public Component, public IEntityView {
    OBJECT(RepairableViewModeController, Component)
public:
    enum class Modes : uint8_t { Broken, Repairing, Completed, Normal };

    Event<Modes> OnModeSet;

    // The switcher's.
    Modes Mode() const;
    void SetMode(Modes mode);
    // A delayed mode is entered only from an animation's event.
    void SetMode(Modes mode, bool fromAnimation);

    void Init(EntityBase* entity, EntityData& kind) override;
    virtual void SubInit();
    virtual void CheckState(bool fromAnimation);
    virtual void OnRepaired(EntityBase& entity);
    void OnAnimationEvent(const std::string& name);

    // Whether the tap is used up.
    bool OnTap(bool isOwner);
    void SpeedUp();

protected:
    // Whether an animation's event is still to be expected.
    virtual bool IsAnimated() const { return true; }

    Ref<EntityBase> owner;
    Ref<ComponentMapObjectData> map;
    Ref<ComponentRepairableData> data;

private:
    void OnRepairStart(EntityBase& entity, int64_t /*finishTime*/) { OnRepairFinished(entity); }
    void OnRepairFinished(EntityBase& entity);
    void ShowProgress();
    void EndTimer();

    Ref<ModeSwitcher> _modeSwitcher;  // has one mode for each of Modes
    std::vector<Modes> delayedModes;
    bool customTitle = false;  // of the progress window, in place of the entity's name
    StringLocale progressTitleTag = "progress_title";
};
ENUM(RepairableViewModeController::Modes, Broken, Repairing, Completed, Normal)
