#include "side_features/daily/EntityDailyDefault.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/Repairs.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/StartingLevel.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityDailyDefault)

static constexpr float SelectDelay = 2.5f;

void EntityDailyDefault::Install() { StartingLevel::OnReached.AddOnce<&EntityDailyDefault::TakeTodays>(); }

// Whoever begins a farm to look at something else is not to be met by the window.
void EntityDailyDefault::TakeTodays(int) {
    for (EntityDailyDefault* chest : PlayerEntities::Current()->GetEntities<EntityDailyDefault>())
        if (chest->IsWaiting()) chest->SetIsCollected(true);
}

void EntityDailyDefault::OnViewEnable() {
    Base::OnViewEnable();
    if (Player::IsCurrent(GetPlayer())) Player::OnLevelUp.AddOnce<&EntityDaily::Refresh>(this);  // it may bring more
    auto takeTurn = [this] { ExQueueConditions::CallInTurn(this, {this, [this] { Select(); }}); };
    if (IsWaiting()) Delay::CallIn({this, takeTurn}, SelectDelay);
}

bool EntityDailyDefault::IsWaiting() const {
    auto* repair = GetData<ComponentRepairableData>();
    return !IsCollected() && !(repair && repair->NeedsRepair()) && Player::IsCurrent(GetPlayer());
}

// He may have opened it himself, or gone on a visit, before it was its turn.
void EntityDailyDefault::Select() {
    if (map && IsWaiting() && Repairs::IsAtHome(*this)) map->OnObjectSelect();
}
