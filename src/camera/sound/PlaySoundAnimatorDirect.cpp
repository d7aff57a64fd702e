/*
 * Finds a clip asset by name and plays it as a one-shot on the source.
 */
#include "camera/sound/PlaySoundAnimatorDirect.h"

#include "engine/object/Fields.h"
#include "engine/sound/AudioSource.h"
#include "engine/system/Log.h"

FIELDS(PlaySoundAnimatorDirect, source)
METHODS(PlaySoundAnimatorDirect, Play)

void PlaySoundAnimatorDirect::Play(std::string_view clip) {
    if (clip.empty() || !source) return;
    // One flag serves all names: after the first missing clip, no other is reported.
    if (AudioClip* found = AudioClip::FindAsset(clip)) source->PlayOneShot(*found);
    else if (!std::exchange(missed, true)) Log::Error(Format("There is no clip \"{0}\"", clip), this);
}
