#pragma once

#include "core/data/SoundId.h"
#include "quests/steps/TutorialStage.h"

// The same as TutorialActionPlaySound, for scripts that name it so.
class TutorialActionSFX : public TutorialAction {
    OBJECT(TutorialActionSFX, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SFX";

    SoundId Sound;

protected:
    void Begin() override;
};
