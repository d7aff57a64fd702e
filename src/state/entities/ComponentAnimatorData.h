#pragma once

#include "engine/anim/Animator.h"
#include "state/entities/ComponentAnimator.h"
#include "state/entities/ComponentData.h"

// Speaks to all animators of the entity's view at once; one that lacks the parameter or state is passed over.
// Without a view nothing happens.
class ComponentAnimatorData : public ComponentData<ComponentAnimator> {
    OBJECT(ComponentAnimatorData, ComponentData)
public:
    bool HasParameter(AnimatorName name) const;
    void SetBool(AnimatorName name, bool value);
    void SetTrigger(AnimatorName name);
    void SwitchToState(AnimatorName state);

    // Of the first animator's current state, in seconds; of a loop, the round that is running.
    float TimeTillAnimationEnd() const;
    float AnimationLength() const { return CurrentState().length; }

    void OnViewEnable(EntityView& view) override;
    void OnViewDisable() override { animators.clear(); }

private:
    AnimatorStateInfo CurrentState() const;

    std::vector<Ref<Animator>> animators;
};
