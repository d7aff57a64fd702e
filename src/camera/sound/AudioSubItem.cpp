/*
 * Registers the sub-item's fields and tells whether it can be played.
 */
#include "camera/sound/AudioSubItem.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"
#include "engine/sound/AudioClip.h"

FIELDS(AudioSubItem, SubItemType, Probability, ItemModeAudioID, Clip, DisableOtherSubitems, Volume, RandomVolume,
       PitchShift, RandomPitch, Delay, RandomDelay, Pan2D, ClipStartTime, ClipStopTime, FadeIn, FadeOut,
       RandomStartPosition)

bool AudioSubItem::IsValid() const {
    if (SubItemType == Type::Clip) return bool(Clip);
    // A sound that names itself isn't valid. Its owner is known from the sound's Initialize on;
    // until then Item is null and the name passes.
    return SubItemType == Type::Item && !ItemModeAudioID.empty() && (!Item || ItemModeAudioID != Item->Name());
}

std::string AudioSubItem::ToString() const {
    return SubItemType == Type::Item ? "ITEM: " + ItemModeAudioID : "CLIP: " + (Clip ? Clip->Name() : "None");
}
