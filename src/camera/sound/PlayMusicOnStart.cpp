/*
 * Plays the named sound at start; an empty name plays nothing.
 */
#include "camera/sound/PlayMusicOnStart.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"

FIELDS(PlayMusicOnStart, audioID)

void PlayMusicOnStart::OnStart() {
    if (!audioID.empty()) Sound::Play(audioID);
}
