#include "game_steps/camera/TutorialActionCameraHint.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "state/entities/EntityBase.h"
#include "ui_widgets/guide/UITutorialInterface.h"

FIELDS(TutorialActionCameraHint)
CONSTANTS(TutorialActionCameraHint, Name)

void TutorialActionCameraHint::Begin() {
    const uint32_t begun = Phase();
    GameCamera* camera = GameCamera::Instance();
    if (camera && !IsWellSeen(*camera)) StartRoutine(showing, Show(camera));
    if (IsStillIn(begun)) Complete();
}

bool TutorialActionCameraHint::IsWellSeen(const GameCamera& camera) {
    // The guide speaks along the upper and the lower edge. A bubble and an arrow stand over it.
    constexpr Vector2 margin(0.12f, 0.2f);
    constexpr float fartherZoom = 0.2f, roomAbove = 2.5f;
    auto first = std::ranges::find_if(Targets(), &Ref<EntityBase>::Get);
    if (first == Targets().end() || camera.GetZoom() > camera.GetZoomValue(Zoom) + fartherZoom) return false;
    const Vector3 place = (*first)->ViewObjectWorldPosition();
    return GameCamera::IsInSight(place, margin) && GameCamera::IsInSight(place + AxisUp * roomAbove, margin);
}

Routine TutorialActionCameraHint::Show(Ref<GameCamera> camera) {
    TargetList entities = Targets();
    if (Input::PointerHeld()) {
        while (Input::PointerHeld()) co_await NextFrame();
        if (!camera || camera->IsShowing()) co_return;  // he is being led elsewhere
    }
    // He has found something to do. Her own line is no window that he has opened.
    if (!UITutorialInterface::IsMapInSight()) co_return;
    const bool widens = Widens(*camera);
    if (widens) {
        if (const float seconds = StartZoom(*camera); seconds > 0) co_await Seconds(seconds);
        if (!camera || Input::PointerHeld()) co_return;
    }
    // From afar the view keeps farther from the map's border, and what stands there is still at the edge of the screen.
    for (bool isNear : {widens, true}) {
        StartFlight(*camera, entities);
        while (isFlying && camera && camera->IsShowing()) {
            co_await NextFrame();
            if (!isFlying || !camera || !Input::PointerWentDown()) continue;
            camera->GiveWay();
            co_return;
        }
        if (!camera || isNear) co_return;
        for (float left = StartZoom(*camera); left > 0; left -= Clock::Delta()) {
            co_await NextFrame();
            if (!camera || camera->IsShowing() || Input::PointerHeld()) co_return;
        }
    }
}
