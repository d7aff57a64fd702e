#pragma once

#include "core/data/SoundId.h"
#include "quests/steps/TutorialStage.h"

// Starts a sound, and doesn't wait for it.
class TutorialActionSFX : public TutorialAction {
    OBJECT(TutorialActionSFX, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SFX";

    SoundId Sound;

protected:
    void Begin() override;
};
