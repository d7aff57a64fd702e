/*
 * Sets the same speed on the animator found for each target object and completes at once. A target
 * without an animator is logged as a warning and the loop goes on, so one bad target doesn't keep
 * the others from their speed.
 */
#include "game_steps/visuals/TutorialActionSetAnimSpeed.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/visuals/TargetObjects.h"

FIELDS(TutorialActionSetAnimSpeed, Speed)
CONSTANTS(TutorialActionSetAnimSpeed, Name)

std::string TutorialActionSetAnimSpeed::Autoname() const { return "SetAnimSpeed: " + ToText(Speed); }

void TutorialActionSetAnimSpeed::Begin() {
    for (SceneObject* object : TargetObjects(*this)) {
        if (auto* animator = object->GetComponentBelow<Animator>()) animator->SetSpeed(Speed);
        else Log::Warning(Format("Object {0} does not have animator components!", object->Name()), this);
    }
    Complete();
}
