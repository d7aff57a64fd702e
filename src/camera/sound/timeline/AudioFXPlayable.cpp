/*
 * Plays the sound once as its clip begins, placed by the parent if there is one.
 */
#include "camera/sound/timeline/AudioFXPlayable.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"

FIELDS(AudioFXPlayable, Sound, Position, Volume)

void AudioFXPlayable::OnPlay(const TimelineMoment&) {
    if (!Sound) return;
    if (!parent) return void(Sound->Play(Volume));
    // With a parent's x scale of 0 or below, a Position of (3, 0, 0) becomes an offset of (-3, 0,
    // 0).
    Vector3 mirror(parent->LocalScale().x > 0 ? 1 : -1, 1, 1);
    Sound->Play(parent->Position() + Position * mirror, nullptr, Volume);
}
