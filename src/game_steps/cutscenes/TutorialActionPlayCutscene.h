#pragma once

#include "quests/steps/TutorialStage.h"

namespace Engine {
class TimelinePlayer;
}

// Plays a cutscene in which the entity targets act. A cutscene of the scene takes them in only once, a copy each time.
class TutorialActionPlayCutscene : public TutorialAction {
    OBJECT(TutorialActionPlayCutscene, TutorialAction)
public:
    static constexpr std::string_view Name = "Cutscene/Play";

    Ref<TimelinePlayer> Target;
    bool WaitForComplete = true;
    bool isAsset = false;   // Target is a template, of which each run plays a copy
    bool atTarget = false;  // the copy stands where the first entity target does, and not at the template's own place
    // For each entity target the path of the object that it replaces, from the player's own object.
    std::vector<std::string> EndTargetPositions;

protected:
    void Begin() override;
    void End() override;

private:
    TimelinePlayer* MakeCopy();
    void OnStopped() { Complete(); }

    Ref<TimelinePlayer> realTarget;  // while it waits
};
