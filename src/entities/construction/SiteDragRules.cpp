#include "entities/construction/SiteDragRules.h"

#include "camera/GameCamera.h"
#include "core/Messages.h"
#include "core/time/Delay.h"
#include "entities/construction/FieldRows.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityFarm.h"
#include "entities/producers/EntityYard.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

// In cells. Farther off he would hardly have meant it.
static constexpr float LongestSlip = 2.5f;

static const EntityData* KindOf(const IMapObject& site) {
    const auto* object = dynamic_cast<const MapObject*>(&site);
    return object && object->Entity() ? &object->Entity()->GetEntityData() : nullptr;
}

SiteDragRules::SiteDragRules() {
    Map::BeforeDragCancel.Add<&SiteDragRules::TryCancel>(this);
    Map::OnDragOutOfPlace.Add<&SiteDragRules::BringHome>(this);
    Map::OnDragStart.Add<&SiteDragRules::TakeHold>(this);
    Map::OnDragCellProgress.Add<&SiteDragRules::Follow>(this);
    Map::OnDragEnd.Add<&SiteDragRules::NoConfirm>(this);
    Map::OnDragConfirm.Add<&SiteDragRules::KeepPlace>(this);
    Map::OnConfirmUIRequested.Add<&SiteDragRules::TellRefusal>(this);
}

void SiteDragRules::TryCancel(bool& isAllowed, bool failedToAccept) {
    if (failedToAccept || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) isAllowed = false;
    else if (Delay::CheckQueueValid()) isAllowed = true;
}

void SiteDragRules::Follow(IMapObject& site, const NodeArea&, bool) { leftAt = site.GetSceneObject().Position(); }

void SiteDragRules::TakeHold(IMapObject&) { isCarried = true; }

void SiteDragRules::NoConfirm(IMapObject&, bool& showConfirm) {
    showConfirm = isCarried = false;
    letGoAt = GameCamera::PointMouse();
}

void SiteDragRules::KeepPlace(IMapObject& site, bool& isAllowed) {
    SceneObject& view = site.GetSceneObject();
    const std::optional<Vector3> finger = std::exchange(letGoAt, std::nullopt);
    if (isAllowed && glm::distance(view.Position(), leftAt) <= LongestSlip) return;
    const std::optional<Vector3> home = PlaceInYard(site, leftAt);
    const std::optional<Vector3> place = home || !finger ? home : PlaceUnderFinger(site, *finger);
    if (isAllowed || place) view.SetPosition(place.value_or(leftAt));
    isAllowed = place.has_value();
    if (GameCamera* camera = GameCamera::Instance(); camera && home) camera->Show(*home);
}

// It is carried above the finger, but who lets go of a field without a look at it means the ground that he points at.
std::optional<Vector3> SiteDragRules::PlaceUnderFinger(IMapObject& site, Vector3 finger) {
    const EntityData* kind = KindOf(site);
    if (!kind || !kind->BehavesAs<EntityFarm>()) return {};
    const Vector3 place = Map::SnapToNavGrid(finger, site.GetSize(false), site.IsFlipped());
    if (GameCamera::IsRestricted(GameCamera::Restrictions::UI) || !Map::CheckFreeSpace(&site, place)) return {};
    return FieldRows::Join(site, place);
}

// Wherever an animal is dropped, there is only one place that can be meant.
std::optional<Vector3> SiteDragRules::PlaceInYard(IMapObject& site, Vector3 from) {
    const EntityData* kind = KindOf(site);
    if (!kind || !kind->BehavesAs<EntityAnimal>() || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) return {};
    const EntityYard* yard = EntityAnimal::FindYard(kind, from);
    Vector3 free;
    if (!yard || !Map::FindFreeSpace(&site, yard->Position(), free)) return {};
    return free;
}

void SiteDragRules::BringHome(IMapObject& site, bool& isFine) {
    if (PlaceInYard(site, site.GetSceneObject().Position()) ||
        (isCarried && PlaceUnderFinger(site, GameCamera::PointMouse())))
        isFine = true;
}

// A meadow that isn't his looks as free as his own.
static std::string_view RefusalKey() {
    Map* map = Map::Instance();
    const IMapObject* site = Map::DraggedObject();
    if (!map || !site) return "DragOn";
    for (const Node* node : map->GetNodesInArea(Map::GetBoundingBox(site))) {
        const Area* area = AreaManager::GetArea(AreaManager::AreaGet(node));
        if (area && area->Mode == Area::AreaMode::Blocker) return "DragOnPublic";
        if (area && !area->Unlocked()) return "DragOnUnbought";
    }
    return "DragOn";
}

// Without a question after a drop, the bar is asked for only once the place was refused. A lesson says itself what to
// do.
void SiteDragRules::TellRefusal(bool isAsking) {
    if (isAsking && !GameCamera::IsRestricted(GameCamera::Restrictions::UI)) Messages::ShowKey(RefusalKey());
}
