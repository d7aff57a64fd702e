/*
 * Plays its sound through the global Sound class, which the field Sound hides here.
 */
#include "game_steps/sound/TutorialActionSFX.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"

FIELDS(TutorialActionSFX, Sound)
CONSTANTS(TutorialActionSFX, Name)

void TutorialActionSFX::Begin() {
    ::Sound::Play(Sound);
    Complete();
}
