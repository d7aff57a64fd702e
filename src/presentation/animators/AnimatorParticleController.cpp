/*
 * Passes start and stop calls on to one particle system, which is looked up on load unless data
 * names it. Without one, both calls do nothing.
 */
#include "presentation/animators/AnimatorParticleController.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"

FIELDS(AnimatorParticleController, Target)
METHODS(AnimatorParticleController, Play, Stop)

void AnimatorParticleController::Play() {
    if (Target) Target->Play();
}

void AnimatorParticleController::Stop() {
    if (Target) Target->Stop();
}

void AnimatorParticleController::OnLoaded() {
    if (!Target) Target = GetObject().GetComponentBelow<ParticleSystem>(true);
}
