/*
 * Completes on the first metric change that a target pet reports after the step began, whichever
 * metric it is and however full it became.
 */
#include "game_steps/pets/TutorialConditionsOnFeeded.h"

#include "engine/object/Fields.h"
#include "side_features/pet/EntityTamagochi.h"

FIELDS(TutorialConditionsOnFeeded)
CONSTANTS(TutorialConditionsOnFeeded, Name)

void TutorialConditionsOnFeeded::Begin() {
    Listen<&Self::OnMetricsStateChanged>(EntityTamagochi::OnMetricsStateChanged);
}

void TutorialConditionsOnFeeded::OnMetricsStateChanged(EntityTamagochi& pet, MetricSettings&) {
    if (std::ranges::count(GetTargets<EntityTamagochi>(), &pet)) Complete();
}
