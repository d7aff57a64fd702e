#include "entities/construction/SiteDragRules.h"

#include "camera/GameCamera.h"
#include "core/time/Delay.h"
#include "world/map/Map.h"

SiteDragRules::SiteDragRules() {
    Map::BeforeDragCancel.Add<&SiteDragRules::TryCancel>(this);
    Map::OnDragEnd.Add<&SiteDragRules::NoConfirm>(this);
}

void SiteDragRules::TryCancel(bool& isAllowed, bool failedToAccept) {
    if (failedToAccept || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) isAllowed = false;
    else if (Delay::CheckQueueValid()) isAllowed = true;
}
