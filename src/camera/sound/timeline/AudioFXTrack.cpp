/*
 * Tells the timeline that the clips of this track are AudioFX.
 */
#include "camera/sound/timeline/AudioFXTrack.h"

#include "camera/sound/timeline/AudioFX.h"
#include "engine/object/Fields.h"

FIELDS(AudioFXTrack)

const TypeInfo& AudioFXTrack::ClipType() const { return AudioFX::StaticType(); }
