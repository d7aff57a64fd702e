#pragma once

#include "quests/steps/TutorialStage.h"

namespace Engine {
class Timeline;
}

// Plays a cutscene on the player that the first target with one has on its view. Without any it holds the script.
class TutorialActionPlayCutsceneAtTarget : public TutorialAction {
    OBJECT(TutorialActionPlayCutsceneAtTarget, TutorialAction)
public:
    static constexpr std::string_view Name = "Cutscene/PlayAtTarget";

    Ref<Timeline> Timeine;
    bool WaitForComplete = true;

protected:
    void Begin() override;

private:
    void OnStopped() { Complete(); }
};
