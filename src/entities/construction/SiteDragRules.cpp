#include "entities/construction/SiteDragRules.h"

#include "camera/GameCamera.h"
#include "core/Messages.h"
#include "core/time/Delay.h"
#include "engine/system/Input.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityFarm.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/EntityData.h"
#include "world/areas/AreaManager.h"
#include "world/checkers/NodeCheckerArea.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

SiteDragRules::SiteDragRules(MapObject& site) : site(&site) {
    Map::BeforeDragCancel.Add<&SiteDragRules::TryCancel>(this);
    Map::OnDragAimed.Add<&SiteDragRules::Aim>(this);
    Map::OnDragCellProgress.Add<&SiteDragRules::Follow>(this);
    Map::OnDragEnd.Add<&SiteDragRules::NoConfirm>(this);
    Map::OnDragConfirm.Add<&SiteDragRules::KeepPlace>(this);
    Map::OnConfirmUIRequested.Add<&SiteDragRules::TellRefusal>(this);
}

// Another drag may have to end before this one can begin.
bool SiteDragRules::IsDragged() const { return site && Map::DraggedObject() == site; }

void SiteDragRules::TryCancel(bool& isAllowed, bool failedToAccept) {
    if (!IsDragged()) return;
    if (failedToAccept || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) isAllowed = false;
    else if (Delay::CheckQueueValid()) isAllowed = true;
}

// Before it is let go, he sees where it will stand.
void SiteDragRules::Aim(IMapObject& object, Vector3& place) {
    if (&object != site || Map::CheckFreeSpace(site, place)) return;
    std::optional<Vector3> meant = PlaceBeside(place);
    if (!meant && Input::PointerHeld()) meant = PlaceUnderFinger();
    if (meant) place = *meant;
}

void SiteDragRules::Follow(IMapObject& object, const NodeArea&, bool) {
    if (&object == site) leftAt = object.GetSceneObject().Position();
}

void SiteDragRules::NoConfirm(IMapObject& object, bool& showConfirm) {
    if (&object == site) showConfirm = false;
}

// The map's free place nearby is none that he has been shown.
void SiteDragRules::KeepPlace(IMapObject& object, bool& isAllowed) {
    if (&object != site || SamePosition(object.GetSceneObject().Position(), leftAt)) return;
    object.GetSceneObject().SetPosition(leftAt);
    isAllowed = false;
}

// The nearest that still covers the middle of where he holds it.
std::optional<Vector3> SiteDragRules::PlaceBeside(Vector3 place) const {
    const Vector3 reach = glm::floor(site->GetSize(true) / 2.f);
    std::optional<Vector3> nearest;
    for (float x = -reach.x; x <= reach.x; ++x)
        for (float z = -reach.z; z <= reach.z; ++z) {
            const Vector3 free = place + Vector3(x, 0, z);
            if (nearest && glm::distance(free, place) >= glm::distance(*nearest, place)) continue;
            if (Map::IsWithinMapBorders(free, site->GetSize(false), site->IsFlipped()) &&
                Map::CheckFreeSpace(site, free))
                nearest = free;
        }
    return nearest;
}

// It is carried above the finger, but who lets go of a field or an animal without a look at it means the ground that he
// points at, or the yard whose house hides it.
std::optional<Vector3> SiteDragRules::PlaceUnderFinger() const {
    const EntityData& kind = site->Entity()->GetEntityData();
    const bool isAnimal = kind.BehavesAs<EntityAnimal>();
    if (!(isAnimal || kind.BehavesAs<EntityFarm>()) || GameCamera::IsRestricted(GameCamera::Restrictions::UI))
        return {};
    Vector3 pointed = GameCamera::PointMouse();
    const EntityYard* yard = isAnimal ? EntityAnimal::FindYard(&kind, pointed) : nullptr;
    const SceneObject* house = yard ? yard->ViewGameObject() : nullptr;
    if (house && Map::PointRayContainsObject(*house)) pointed = yard->Position();
    const Vector3 place = Map::SnapToNavGrid(pointed, site->GetSize(false), site->IsFlipped());
    return Map::CheckFreeSpace(site, place) ? std::optional(place) : std::nullopt;
}

// A meadow that isn't his looks as free as his own. Roads may lie on the town's land, too.
static std::string_view RefusalKey(const MapObject& site) {
    Map* map = Map::Instance();
    if (!map) return "DragOn";
    const bool needsOwnLand = std::ranges::any_of(site.GetNodeCheckers(), [](const INodeChecker* checker) {
        return dynamic_cast<const NodeCheckerArea*>(checker);
    });
    for (const Node* node : map->GetNodesInArea(Map::GetBoundingBox(&site))) {
        const Area* area = AreaManager::GetArea(AreaManager::AreaGet(node));
        if (needsOwnLand && area && area->Mode == Area::AreaMode::Blocker) return "DragOnPublic";
        if (area && !area->Unlocked()) return "DragOnUnbought";
    }
    return "DragOn";
}

// Without a question after a drop, the bar is asked for only once the place was refused, or the finger was lost. A
// lesson says itself what to do.
void SiteDragRules::TellRefusal(bool isAsking) {
    if (!isAsking || !IsDragged() || GameCamera::IsRestricted(GameCamera::Restrictions::UI)) return;
    if (!Map::CheckFreeSpace(site, site->GetObject().Position())) Messages::ShowKey(RefusalKey(*site));
}
