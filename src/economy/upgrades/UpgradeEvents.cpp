/*
 * Init subscribes Report to the event of a taken upgrade, which then goes out as entity name and
 * pack index, such as "Mill_0" for the first pack.
 */
#include "economy/upgrades/UpgradeEvents.h"

#include "economy/upgrades/ComponentUpgradesData.h"
#include "services/statistics/Statistics.h"
#include "state/entities/EntityBase.h"

static void Report(ComponentUpgradesData& upgrades, int index) {
    Statistics::SetEvent(StatEvent::UP_BOUGHT, Format("{0}_{1}", upgrades.Entity()->Name(), index));
}

void UpgradeEvents::Init() { ComponentUpgradesData::OnUpgradeRecieved.AddOnce<&Report>(); }
