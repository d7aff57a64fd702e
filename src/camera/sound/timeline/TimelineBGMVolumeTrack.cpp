/*
 * Pairs the track's clip type with its mixer. The two must be changed together, since the mixer
 * casts each input to the behaviour that those clips create.
 */
#include "camera/sound/timeline/TimelineBGMVolumeTrack.h"

#include "camera/sound/timeline/TimelineBGMVolumeAsset.h"
#include "camera/sound/timeline/TimelineBGMVolumeMixerPlayable.h"
#include "engine/object/Fields.h"

FIELDS(TimelineBGMVolumeTrack)

const TypeInfo& TimelineBGMVolumeTrack::ClipType() const { return TimelineBGMVolumeAsset::StaticType(); }

std::unique_ptr<TimelineMixer> TimelineBGMVolumeTrack::CreateMixer(TimelinePlayer&) const {
    return std::make_unique<TimelineBGMVolumeMixerPlayable>();
}
