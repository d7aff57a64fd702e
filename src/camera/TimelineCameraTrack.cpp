/*
 * Ties the track to its class of clips by returning that class's type.
 */
#include "camera/TimelineCameraTrack.h"

#include "camera/TimelineCameraAsset.h"
#include "engine/object/Fields.h"

FIELDS(TimelineCameraTrack)

const TypeInfo& TimelineCameraTrack::ClipType() const { return TimelineCameraAsset::StaticType(); }
