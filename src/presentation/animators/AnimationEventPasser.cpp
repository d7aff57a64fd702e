/*
 * Calls the stored callback on the clip's event and, for single use, clears it afterwards.
 */
#include "presentation/animators/AnimationEventPasser.h"

#include "engine/object/Fields.h"

FIELDS(AnimationEventPasser, singleUse)
METHODS(AnimationEventPasser, SendAnimationEvent)

void AnimationEventPasser::SendAnimationEvent() {
    OnAnimationEvent();
    if (singleUse) OnAnimationEvent = nullptr;
}
