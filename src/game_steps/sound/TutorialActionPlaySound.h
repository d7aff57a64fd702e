/*
 * Declares a step whose one setting is the sound, which Autoname also puts into the step's
 * automatic name.
 */
#pragma once

#include "core/data/SoundId.h"
#include "quests/steps/TutorialStage.h"

// Starts a sound, and doesn't wait for it.
class TutorialActionPlaySound : public TutorialAction {
    OBJECT(TutorialActionPlaySound, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/PlaySound";

    SoundId SoundName;

    std::string Autoname() const override { return "PlaySound: " + SoundName; }

protected:
    void Begin() override;
};
