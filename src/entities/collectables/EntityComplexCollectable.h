#pragma once

#include "entities/collectables/EntityCollectable.h"
#include "state/entities/IEntityHidden.h"

class ModeSwitcher;

// An obstacle that is cleared in steps, each with a tool of its own. Its view's mode is the number of steps done:
//
//     "behaviour": { "is": "EntityComplexCollectable", "ClearSteps": [{ "ItemRequired": ["saw"] }, { "ItemRequired":
//     ["axe"] }] }
//
// With AutoAdvanceStages off, the view and the entity's end are a script's: it asks for the state UPGRADE, which does a
// step, or for BUILD, which only brings the view up to date; neither is taken. A hidden one is in the state BROKEN.
class EntityComplexCollectable : public EntityCollectable, public IEntityHidden {
    OBJECT(EntityComplexCollectable, EntityCollectable)
public:
    struct ClearStep {
        RECORD(ClearStep)
        std::vector<Ref<ItemData>> ItemRequired;  // only the first is used
    };

    // Nothing is left to clear.
    static inline Event<EntityComplexCollectable&> OnLastStep;

    ItemData* ItemRequired() const override;
    void CollectLivesChange() override;

    bool IsForcedHidden() const override { return CurrentEntityState() == EntityState::BROKEN; }
    void SetForcedHidden(bool value) override;

protected:
    void Init() override;
    EntityState OnStateChanged(EntityState asked) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    bool IsSavedWhenSpent() const override { return !AutoAdvanceStages; }

private:
    int StepIndex() const { return LivesMax() - Lives(); }
    void AdvanceStage();

    std::vector<ClearStep> ClearSteps;
    bool AutoAdvanceStages = true;
    bool isForcedHidden = false;  // at first

    Ref<ModeSwitcher> liveModes;
};
