#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class ComponentJobQueueData;
class EntityJob;
class EntityProduction;
namespace Engine {
class Animator;
}

// Shows a field's crop through an animator, by these states:
//   "empty"; "grow", with the whole number "stage"; "ready", with the product's count in "drop";
//   "get", for a moment after a claim; "dead", while the field is broken.
class EntityFarmView : public Component, public IEntityView {
    OBJECT(EntityFarmView, Component)
public:
    // What a state is to the animator. Of the booleans, exactly one is true.
    enum class ControlModeType { trigger, boolean, name };

    void Init(EntityBase* entity, EntityData& kind) override;

protected:
    // Makes Anim the animator for that job or product, which may be none. Then, or later, it runs onSelect.
    virtual void SelectAnimator(const EntityProduction* /*production*/, Callback<> onSelect) { onSelect(); }

    Ref<Animator> Anim;

private:
    void OnJobBegin(ComponentJobQueueData& queue, EntityJob& job);
    void Refresh();
    void OnFinish();
    void OnCollect();
    void OnAfterCollect();
    void Select(const EntityProduction* production, void (EntityFarmView::*show)());
    void ShowProduct(std::string_view state);
    void ShowReady();
    void SetVisualState(std::string_view state);
    EntityProduction* FirstProduct() const;
    bool IsBroken() const;

    int growPhaseCount = 2;  // the last stage; the first is 0
    ControlModeType controlMode = ControlModeType::boolean;

    Ref<ComponentJobQueueData> targetJob;
    int indexPrevious = -1;     // the stage that is shown
    std::string_view lastAnim;  // one of the literals
};
ENUM(EntityFarmView::ControlModeType, trigger, boolean, name)
