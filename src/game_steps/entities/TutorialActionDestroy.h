#pragma once

#include "quests/steps/TutorialStage.h"

// Destroys the targets, by default after they have been squashed away.
class TutorialActionDestroy : public TutorialAction {
    OBJECT(TutorialActionDestroy, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/Destroy";

    bool FirstTargetOnly = true;  // an interface target only when there is no entity
    bool UseAnimation = true, WaitForAnimation = false;
    bool UsePuffEffect = false;

protected:
    void Begin() override;

private:
    // Chosen at the start: what is squashed is what goes, whatever later steps do to the targets.
    struct Doomed {
        UITargetList Animated() const;
        void Destroy() const;

        TargetList entities;
        UITargetList objects;
    };
    Doomed Choose();
    static Routine DestroyAnimated(Doomed doomed, Ref<TutorialActionDestroy> step, Ref<const Object> turn);
    static Routine Squash(Ref<SceneObject> object, bool withPuff);
};
