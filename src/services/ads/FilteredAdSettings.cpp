/*
 * Decides whether a settings row holds for the local player.
 */
#include "services/ads/FilteredAdSettings.h"

#include "engine/object/Fields.h"

FIELDS(AdFilter, spendingMask, stayingMask)
FIELDS(FilteredAdSettings, unlimited, cooldownTimeExp, poolSizeExp)

bool AdFilter::isApplicable() const {
    const PlayerValue* value = PlayerValue::Current();
    // Both masks must match. Without a value no row applies, and the managers use their general
    // settings.
    return value && HasAny(stayingMask, value->Staying()) && HasAny(spendingMask, value->Spending());
}
