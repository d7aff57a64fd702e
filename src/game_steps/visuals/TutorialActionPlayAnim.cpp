/*
 * Drives one animator per target object in the way that UsageMode selects, then completes without
 * waiting for the animation to end. Missing animators and missing states are logged as warnings
 * and skipped.
 */
#include "game_steps/visuals/TutorialActionPlayAnim.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/visuals/TargetObjects.h"

FIELDS(TutorialActionPlayAnim, AnimationName, UsageMode, IsEnabled, Value)
CONSTANTS(TutorialActionPlayAnim, Name)

std::string TutorialActionPlayAnim::Autoname() const { return "PlayAnim: " + AnimationName; }

void TutorialActionPlayAnim::Begin() {
    for (SceneObject* object : TargetObjects(*this)) {
        if (auto* animator = object->GetComponentBelow<Animator>()) Apply(*animator, *object);
        else Log::Warning(Format("Object {0} has no animator component", object->Name()), this);
    }
    Complete();
}

// Only the field that belongs to the mode is read: in Float mode with Value 0.5 the parameter
// called AnimationName becomes 0.5, and IsEnabled plays no part.
void TutorialActionPlayAnim::Apply(Animator& animator, const SceneObject& object) const {
    switch (UsageMode) {
    case Mode::Animation:
        // Only state names are checked first; parameter names go to the animator as they are.
        if (animator.HasState(AnimationName)) animator.Play(AnimationName);
        else
            Log::Warning(Format("Object {0} does not have animation with name {1}", object.Name(), AnimationName),
                         this);
        break;
    case Mode::Trigger: animator.SetTrigger(AnimationName); break;
    case Mode::Bool: animator.SetBool(AnimationName, IsEnabled); break;
    case Mode::Float: animator.SetFloat(AnimationName, Value); break;
    }
}
