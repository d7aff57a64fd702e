/*
 * Works out one volume from the clips and their weights, and sets it on the music that is playing
 * at that moment, if there is any.
 */
#include "camera/sound/timeline/TimelineBGMVolumeMixerPlayable.h"

#include "camera/sound/AudioObject.h"
#include "camera/sound/SoundManager.h"
#include "camera/sound/timeline/TimelineBGMVolumeAsset.h"

void TimelineBGMVolumeMixerPlayable::SetVolume(float volume) {
    if (AudioObject* music = SoundManager::GetCurrentMusic()) music->SetVolume(volume);
}

void TimelineBGMVolumeMixerPlayable::Mix(std::span<const TimelineInput> inputs, const TimelineMoment&) {
    float volume = 0, weights = 0;
    for (const TimelineInput& input : inputs) {
        // The cast is unchecked. It relies on the track's ClipType, whose CreateBehaviour makes
        // this very type.
        volume += input.Weight() * static_cast<const TimelineBGMVolumePlayable&>(*input.behaviour).Volume;
        weights += input.Weight();
    }
    SetVolume(Lerp(1.f, volume, weights));
}
