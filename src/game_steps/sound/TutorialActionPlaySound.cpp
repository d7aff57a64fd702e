/*
 * Starts the chosen sound and completes in the same call, so the next step may overlap it.
 */
#include "game_steps/sound/TutorialActionPlaySound.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"

FIELDS(TutorialActionPlaySound, SoundName)
CONSTANTS(TutorialActionPlaySound, Name)

void TutorialActionPlaySound::Begin() {
    Sound::Play(SoundName);
    Complete();
}
