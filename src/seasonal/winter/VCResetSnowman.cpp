/*
 * Destroys the snowman entity once the daily one counts as repaired. ApplyPack looks up the daily
 * entity and checks at once if its view exists; otherwise OnVisibility runs the check when the
 * view first shows, and unsubscribes.
 */
#include "seasonal/winter/VCResetSnowman.h"

#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/entities/PlayerEntities.h"

FIELDS(VCResetSnowman, Packs, daily, snowman)

void VCResetSnowman::ApplyPack(Player& player, const VCPackBase&) {
    entityDaily = PlayerEntities::Get(&player)->GetEntity(daily.Get());
    if (!entityDaily) return;
    if (entityDaily->ViewObject()) Check();
    else entityDaily->OnThisEntityVisibility.AddOnce<&VCResetSnowman::OnVisibility>(this);
}

void VCResetSnowman::OnVisibility(EntityView&, bool visible) {
    if (!visible || !entityDaily) return;
    entityDaily->OnThisEntityVisibility.Remove<&VCResetSnowman::OnVisibility>(this);
    Check();
}

// Needs entityDaily to be set, as both callers make sure. A snowman that is already gone is simply
// skipped.
void VCResetSnowman::Check() const {
    const auto* repair = entityDaily->GetData<ComponentRepairableData>();
    if (!repair || !repair->IsRepaired()) return;
    if (EntityBase* melted = PlayerEntities::Current()->GetEntity(snowman.Get())) melted->Destroy();
}

void VCResetSnowman::OnDestroy() {
    if (entityDaily) entityDaily->OnThisEntityVisibility.Remove<&VCResetSnowman::OnVisibility>(this);
}
