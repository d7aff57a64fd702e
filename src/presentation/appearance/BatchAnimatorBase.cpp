/*
 * Holds the reveal step that batch animators share: activate, scale in, play a sound.
 */
#include "presentation/appearance/BatchAnimatorBase.h"

#include "engine/object/Fields.h"
#include "presentation/appearance/Pop.h"
#include "presentation/effects/AudioController.h"

FIELDS(BatchAnimatorBase)
METHODS(BatchAnimatorBase, Show)

void BatchAnimatorBase::Reveal(SceneObject& target) {
    // Must be built before the activation: Pop looks for a billboard only in an active object, so
    // a hidden target is scaled itself.
    Pop pop(target);
    target.SetActive(true);
    pop.Begin();
    AudioController::Play("pop", target.Position());
}
