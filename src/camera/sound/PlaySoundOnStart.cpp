#include "camera/sound/PlaySoundOnStart.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"

FIELDS(PlaySoundOnStart, audioID, PlayOnStart, PlayOnEnable, PlayOnDisable, StopOnDisable)
METHODS(PlaySoundOnStart, Play)

static constexpr float FadeOnDisable = 1;

void PlaySoundOnStart::Play() {
    if (!audioID.empty()) sound = Sound::Play(audioID, GetObject());
}

void PlaySoundOnStart::OnStart() {
    if (PlayOnStart) Play();
}

void PlaySoundOnStart::OnEnable() {
    if (PlayOnEnable) Play();
}

// The sound's object hears that it is hidden only after this one, so it can still be taken out of harm's way.
void PlaySoundOnStart::OnDisable() {
    if (StopOnDisable && sound && sound->IsPlaying()) {
        sound->GetObject().SetParent(nullptr);
        std::exchange(sound, nullptr)->Stop(FadeOnDisable);
    }
    if (PlayOnDisable && !audioID.empty()) sound = Sound::Play(audioID, GetObject().Position());
}
