/*
 * Sets the enabled flag of the first animator found for each target object, and completes in the
 * same call. A target without an animator only brings a warning, so it holds up neither the other
 * targets nor the script.
 */
#include "game_steps/visuals/TutorialActionBlockAnim.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/visuals/TargetObjects.h"

FIELDS(TutorialActionBlockAnim, IsEnabled)
CONSTANTS(TutorialActionBlockAnim, Name)

std::string TutorialActionBlockAnim::Autoname() const { return IsEnabled ? "AllowAnim: True" : "AllowAnim: False"; }

void TutorialActionBlockAnim::Begin() {
    for (SceneObject* object : TargetObjects(*this)) {
        if (auto* animator = object->GetComponentBelow<Animator>()) animator->SetEnabled(IsEnabled);
        else Log::Warning(Format("Object {0} has no animator component", object->Name()), this);
    }
    Complete();
}
