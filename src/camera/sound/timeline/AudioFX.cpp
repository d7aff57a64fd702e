/*
 * Turns a sound clip of a timeline into its running behaviour: a copy of Settings, with the
 * player's object as its parent.
 */
#include "camera/sound/timeline/AudioFX.h"

#include "camera/sound/Sound.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/object/Fields.h"
#include "engine/sound/AudioClip.h"

FIELDS(AudioFX, Settings)

std::string AudioFX::LogName() const { return Settings.Sound ? Settings.Sound->Name() : "None"; }

std::unique_ptr<TimelineBehaviour> AudioFX::CreateBehaviour(TimelinePlayer& player) const {
    auto behaviour = std::make_unique<AudioFXPlayable>(Settings);
    behaviour->parent = &player.GetObject();
    return behaviour;
}

// Only the first sub-item is measured, even if the sound has several. Without a sound, sub-item or
// clip the length is 1.
float AudioFX::NaturalLength() const {
    const Sound* sound = Settings.Sound;
    AudioClip* clip = sound && !sound->SubItems.empty() ? sound->SubItems[0].Clip.Get() : nullptr;
    return clip ? float(clip->Length()) : 1;
}
