/*
 * Picks the paid sprite while the area's UnlockFinishTime is above 0, and the unpaid one
 * otherwise. Without an area nothing is subscribed, because Refresh uses it untested.
 */
#include "world/areas/visuals/AreaPaidSign.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "world/areas/Area.h"

FIELDS(AreaPaidSign, area, unpaid, paid)

void AreaPaidSign::OnWake() {
    if (!area) return;
    area->OnUnlocked.Add<&AreaPaidSign::Refresh>(this);
    area->OnTimerStatus.Add<&AreaPaidSign::Refresh>(this);
}

void AreaPaidSign::Refresh() {
    if (auto* renderer = GetComponent<SpriteRenderer>())
        renderer->SetSprite(area->UnlockFinishTime() > 0 ? paid : unpaid);
}
