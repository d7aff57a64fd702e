#pragma once

#include "game_steps/dialogs/UITraningAnimation.h"
#include "quests/steps/TutorialStage.h"

// Shows a film in the training window, and waits until the player closes that.
class TutorialActionShowAnimation : public TutorialAction {
    OBJECT(TutorialActionShowAnimation, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/ShowAnimation";

    TraningAnimationEnum typeAnim = TraningAnimationEnum::sowing;
    bool CanSkip = false;  // without having seen it to its end

protected:
    void Begin() override;
    void End() override;

private:
    void OnClosed() { Complete(); }
};
