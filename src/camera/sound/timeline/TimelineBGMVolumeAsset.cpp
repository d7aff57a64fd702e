/*
 * Gives a running clip a behaviour of its own, which carries Volume to the track's mixer.
 */
#include "camera/sound/timeline/TimelineBGMVolumeAsset.h"

#include "engine/object/Fields.h"

FIELDS(TimelineBGMVolumeAsset, Volume)

std::unique_ptr<TimelineBehaviour> TimelineBGMVolumeAsset::CreateBehaviour(TimelinePlayer&) const {
    auto behaviour = std::make_unique<TimelineBGMVolumePlayable>();
    behaviour->Volume = Volume;
    return behaviour;
}
