#pragma once

#include "quests/steps/TutorialStage.h"

// Plays an effect of the pool "particles" at the first target, in the middle of its height, or at a point.
class TutorialActionPlayEffect : public TutorialAction {
    OBJECT(TutorialActionPlayEffect, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/PlayEffect";

    std::string EffectName = "Puff";
    bool atTarget = true;
    Vector3 position;  // for an effect that isn't at the target
    bool ChangeScale = false;
    Vector3 Scale{1};

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    std::optional<Vector3> Place();
};
