#include "entities/construction/SiteDragRules.h"

#include "camera/GameCamera.h"
#include "core/time/Delay.h"
#include "entities/construction/FieldRows.h"
#include "world/map/Map.h"

// In cells. Farther off he would hardly have meant it.
static constexpr int LongestWay = 16;

SiteDragRules::SiteDragRules() {
    Map::BeforeDragCancel.Add<&SiteDragRules::TryCancel>(this);
    Map::OnDragEnd.Add<&SiteDragRules::NoConfirm>(this);
    Map::OnConfirmUIRequested.Add<&SiteDragRules::GoWhereItFits>(this);
}

void SiteDragRules::TryCancel(bool& isAllowed, bool failedToAccept) {
    if (failedToAccept || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) isAllowed = false;
    else if (Delay::CheckQueueValid()) isAllowed = true;
}

// Without a question after a drop, the bar is asked for only once the place was refused. A lesson shows the place itself.
void SiteDragRules::GoWhereItFits(bool isAsking) {
    IMapObject* site = isAsking ? Map::DraggedObject() : nullptr;
    if (!site || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) return;
    const Vector3 wish = site->GetSceneObject().Position();
    auto hidesNothing = [&](Vector3 place) { return Map::HidesNothing(*site, place); };
    Vector3 free;
    if (!Map::FindFreeSpace(site, wish, free, LongestWay, hidesNothing) &&
        !Map::FindFreeSpace(site, wish, free, LongestWay))
        return;
    Map::Instance()->CarryTo(FieldRows::Join(*site, free));
    if (GameCamera* camera = GameCamera::Instance()) camera->Show(free);
}
