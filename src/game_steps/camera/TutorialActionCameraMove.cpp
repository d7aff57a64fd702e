#include "game_steps/camera/TutorialActionCameraMove.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "state/entities/EntityBase.h"
#include "ui/spaces/GUISpaces.h"
#include "ui/windows/GUIManager.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(TutorialActionCameraMove, Zoom, Follow, ShowAll, WaitForAnimation, GivesWay)
CONSTANTS(TutorialActionCameraMove, Name)

void TutorialActionCameraMove::Begin() {
    const uint32_t begun = Phase();
    GameCamera* camera = GameCamera::Instance();
    if (camera && !(GivesWay && IsWellSeen(*camera))) StartRoutine(travel, Travel(camera));
    if ((!camera || !WaitForAnimation || GivesWay) && IsStillIn(begun)) Complete();
}

bool TutorialActionCameraMove::IsWellSeen(const GameCamera& camera) {
    // The guide speaks along the upper and the lower edge. A bubble and an arrow stand over it.
    constexpr Vector2 margin(0.12f, 0.2f);
    constexpr float fartherZoom = 0.2f, roomAbove = 2.5f;
    auto first = std::ranges::find_if(Targets(), &Ref<EntityBase>::Get);
    if (first == Targets().end() || camera.GetZoom() > camera.GetZoomValue(Zoom) + fartherZoom) return false;
    const Vector3 place = (*first)->ViewObjectWorldPosition();
    return GameCamera::IsInSight(place, margin) && GameCamera::IsInSight(place + AxisUp * roomAbove, margin);
}

// Where a touch may end it, the flight is watched to its end.
void TutorialActionCameraMove::End() {
    if (!GivesWay) GameCamera::OnCameraReach.Remove<&Self::OnReach>(this);
}

Routine TutorialActionCameraMove::Travel(Ref<GameCamera> camera) {
    constexpr float unnoticedZoom = 0.05f, widening = 0.5f, narrowing = 1;
    const uint32_t begun = Phase();
    if (GivesWay && Input::PointerHeld()) {
        while (Input::PointerHeld()) co_await NextFrame();
        // He has found something to do, or is being led elsewhere.
        if (!camera || camera->IsShowing() || GUIManager::AnyWindowsOpened()) co_return;
    }
    const float change = camera->GetZoomValue(Zoom) - camera->GetZoom();
    const bool zoomsFirst = change > 0, isInstant = std::abs(change) < unnoticedZoom;

    if (zoomsFirst) {
        camera->Zoom(Zoom, isInstant);
        if (!isInstant) co_await Seconds(widening);
        if (GivesWay && Input::PointerHeld()) co_return;
    }
    if (camera) {
        doContinue = false;
        GameCamera::OnCameraReach.AddOnce<&Self::OnReach>(this);
        const double deadline = Clock::RealNow() + camera->ShowDurationDefault();
        StartFlight(*camera);
        while (!doContinue && (GivesWay ? camera && camera->IsShowing() : Clock::RealNow() < deadline)) {
            co_await NextFrame();
            if (!GivesWay || doContinue || !Input::PointerWentDown()) continue;
            GameCamera::OnCameraReach.Remove<&Self::OnReach>(this);
            if (camera) camera->GiveWay();
            co_return;
        }
        GameCamera::OnCameraReach.Remove<&Self::OnReach>(this);
    }
    if (camera && !zoomsFirst) {
        camera->Zoom(Zoom, isInstant);
        if (!isInstant) co_await Seconds(narrowing);
    }
    if (WaitForAnimation && IsStillIn(begun)) Complete();
}

void TutorialActionCameraMove::StartFlight(GameCamera& camera) {
    TargetList entities = Targets();
    std::erase(entities, nullptr);
    if (!entities.empty()) return FlyToEntities(camera, std::move(entities));

    auto first = std::ranges::find_if(UITargets(), &Ref<SceneObject>::Get);
    if (first == UITargets().end() || GUISpaces::GetSpace(*first) != CoordSpace::WorldSpace) return;
    if (Follow) camera.Follow(first->Get());
    else camera.Show((*first)->Position());
}

void TutorialActionCameraMove::FlyToEntities(GameCamera& camera, TargetList entities) const {
    if (Follow) {
        if (entities.size() == 1) return camera.Follow(entities.front()->ViewGameObject());
        GameCamera::Objects views;
        for (const EntityBase* entity : entities) views.push_back(entity->ViewGameObject());
        return camera.Follow(std::move(views));
    }
    if (!ShowAll) entities.resize(1);
    Vector3 sum{};
    for (const EntityBase* entity : entities) {
        auto* map = entity->GetData<ComponentMapObjectData>();
        sum += entity->ViewObjectWorldPosition() + GameCamera::PointHeightOffset(map ? map->GetMapObject() : nullptr);
    }
    camera.Show(sum / float(entities.size()));
}
