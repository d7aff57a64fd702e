/*
 * Adds a tap handler to the daily rewards, which opens the UIDailyBonus window for the owner when
 * clicking is enabled.
 */
#include "side_features/daily/EntitySubscribtion.h"

#include "engine/object/Fields.h"
#include "side_features/daily/UIDailyBonus.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntitySubscribtion, isClickable)

void EntitySubscribtion::Init() {
    // Must come first, as the base finds the map component used below.
    Base::Init();
    if (map) map->OnSelectFirst.Add<&EntitySubscribtion::OnSelectFirst>(this);
}

bool EntitySubscribtion::OnSelectFirst(bool isOwner) {
    if (isClickable && isOwner) EntityWindowBase::Open<UIDailyBonus>(this);
    return true;
}
