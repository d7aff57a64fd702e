/*
 * Flies the camera to the step's targets and changes its zoom in a routine that can outlast the
 * step. Begin starts Travel, which orders zoom and flight, while StartFlight chooses what to aim
 * at and OnReach clears isFlying to end the wait. Phase numbers keep a late routine from
 * completing a newer run of the step.
 */
#include "game_steps/camera/TutorialActionCameraMove.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "state/entities/EntityBase.h"
#include "ui/spaces/GUISpaces.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(TutorialActionCameraMove, Zoom, Follow, ShowAll, WaitForAnimation)
CONSTANTS(TutorialActionCameraMove, Name)

void TutorialActionCameraMove::Begin() {
    const uint32_t begun = Phase();
    GameCamera* camera = GameCamera::Instance();
    if (camera) StartRoutine(travel, Travel(camera));
    if ((!camera || !WaitForAnimation) && IsStillIn(begun)) Complete();
}

// Travel isn't stopped here. If its flight has begun, only the deadline ends its wait from now on.
void TutorialActionCameraMove::End() { GameCamera::OnCameraReach.Remove<&Self::OnReach>(this); }

Routine TutorialActionCameraMove::Travel(Ref<GameCamera> camera) {
    const uint32_t begun = Phase();
    TargetList entities = Targets();
    // Must be read before any zoom starts. Going from 5 to 8 widens, so the zoom takes its 0.5
    // seconds before the flight; from 8 to 5 the flight comes first, then 1 second of zoom.
    const bool widens = camera->GetZoomValue(Zoom) > camera->GetZoom();
    if (const float seconds = widens ? StartZoom(*camera) : 0; seconds > 0) co_await Seconds(seconds);
    if (camera) {
        // The deadline also ends the wait when StartFlight found nothing to show, as isFlying is
        // set even then.
        const double deadline = Clock::RealNow() + camera->ShowDurationDefault();
        StartFlight(*camera, std::move(entities));
        while (isFlying && Clock::RealNow() < deadline) co_await NextFrame();
        GameCamera::OnCameraReach.Remove<&Self::OnReach>(this);
    }
    if (const float seconds = camera && !widens ? StartZoom(*camera) : 0; seconds > 0) co_await Seconds(seconds);
    if (WaitForAnimation && IsStillIn(begun)) Complete();
}

float TutorialActionCameraMove::StartZoom(GameCamera& camera) const {
    constexpr float unnoticed = 0.05f, widening = 0.5f, narrowing = 1;
    const float change = camera.GetZoomValue(Zoom) - camera.GetZoom();
    const bool isInstant = std::abs(change) < unnoticed;
    camera.Zoom(Zoom, isInstant);
    return isInstant ? 0 : change > 0 ? widening : narrowing;
}

void TutorialActionCameraMove::StartFlight(GameCamera& camera, TargetList entities) {
    isFlying = true;
    GameCamera::OnCameraReach.AddOnce<&Self::OnReach>(this);
    // Targets may have vanished during the zoom, and FlyToEntities dereferences each one.
    std::erase(entities, nullptr);
    if (!entities.empty()) return FlyToEntities(camera, std::move(entities));

    auto first = std::ranges::find_if(UITargets(), &Ref<SceneObject>::Get);
    // Only the first living widget is considered. Unless it lies in world space, its position is
    // no place for the camera.
    if (first == UITargets().end() || GUISpaces::GetSpace(*first) != CoordSpace::WorldSpace) return;
    if (Follow) camera.Follow(first->Get());
    else camera.Show((*first)->Position());
}

void TutorialActionCameraMove::FlyToEntities(GameCamera& camera, TargetList entities) const {
    if (Follow) {
        if (entities.size() == 1) return camera.Follow(entities.front()->ViewGameObject());
        GameCamera::Targets views;
        for (const EntityBase* entity : entities) views.push_back(entity->ViewGameObject());
        return camera.Follow(std::move(views));
    }
    // The list must not be empty, here and for the division below. Points at x = 2 and x = 6 give
    // 4 with ShowAll, and 2 without.
    if (!ShowAll) entities.resize(1);
    Vector3 sum{};
    for (const EntityBase* entity : entities) {
        auto* map = entity->GetData<ComponentMapObjectData>();
        sum += entity->ViewObjectWorldPosition() + GameCamera::PointHeightOffset(map ? map->GetMapObject() : nullptr);
    }
    camera.Show(sum / float(entities.size()));
}
