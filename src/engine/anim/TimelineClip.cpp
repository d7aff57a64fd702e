/*
 * Reads a clip's timing and finds the scene object behind a track's target.
 */
#include "engine/anim/TimelineClip.h"

#include "engine/object/Fields.h"
#include "engine/scene/Component.h"

namespace Engine {

FIELDS(TimelineClip, start, length, clipIn, fadeIn, fadeOut)

SceneObject& TimelineMoment::TargetObject() const {
    auto* component = dynamic_cast<Component*>(&target);
    // The target must be one or the other; the reference cast throws for anything else.
    return component ? component->GetObject() : dynamic_cast<SceneObject&>(target);
}

}
