/*
 * Looks a sound up by name and starts it at the object's present position.
 */
#include "camera/sound/PlaySoundAnimator.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"

FIELDS(PlaySoundAnimator)
METHODS(PlaySoundAnimator, Play, PlaySound)

void PlaySoundAnimator::Play(std::string_view name) {
    if (!name.empty()) Sound::Play(name, GetObject().Position());
}
