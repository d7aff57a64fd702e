/*
 * Tests one metric, chosen by its index, on the target pets: on all of them when the step begins,
 * then on whichever target reports a change.
 */
#include "game_steps/pets/TutorialConditionsMetricComplete.h"

#include "engine/object/Fields.h"
#include "side_features/pet/EntityTamagochi.h"

FIELDS(TutorialConditionsMetricComplete, metricNum)
CONSTANTS(TutorialConditionsMetricComplete, Name)

bool TutorialConditionsMetricComplete::IsMet(const EntityTamagochi& pet) const {
    // The range tests come first, because an index outside the list counts as met and must not be
    // used to read it.
    return metricNum < 0 || metricNum >= std::ssize(pet.Metrics()) || pet.Metrics()[size_t(metricNum)]->IsFull();
}

void TutorialConditionsMetricComplete::Begin() {
    // This is also true with no pets among the targets, so the step then completes at once.
    if (std::ranges::all_of(GetTargets<EntityTamagochi>(), [this](EntityTamagochi* pet) { return IsMet(*pet); }))
        return Complete();
    Listen<&Self::OnMetricsStateChanged>(EntityTamagochi::OnMetricsStateChanged);
}

void TutorialConditionsMetricComplete::OnMetricsStateChanged(EntityTamagochi& pet, MetricSettings&) {
    if (std::ranges::count(GetTargets<EntityTamagochi>(), &pet) && IsMet(pet)) Complete();
}
