#pragma once

#include "quests/steps/TutorialStage.h"

namespace Engine {
class Animator;
}

// Plays a state of each target's animator, or sets a parameter of it.
class TutorialActionPlayAnim : public TutorialAction {
    OBJECT(TutorialActionPlayAnim, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/PlayAnim";

    enum class Mode { Animation, Trigger, Bool, Float };

    std::string AnimationName = "idle";  // or the parameter's
    Mode UsageMode = Mode::Animation;
    bool IsEnabled = true;  // for Bool
    float Value = 0;        // for Float

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    void Apply(Animator& animator, const SceneObject& object) const;
};
ENUM(TutorialActionPlayAnim::Mode, Animation, Trigger, Bool, Float)
