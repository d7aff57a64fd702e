/*
 * Turns one zoom number into the camera's size or offset, and moves that number over time. Changes
 * made here end in SetZoom, which keeps the value before in zoomPrev and raises OnZoom. Four
 * routines compete for the number: the opening, the game's zoom, a postponed one and the glide to
 * a snapping level; Zoom stops the others before it starts its own. OnWake has to come first,
 * since ZoomInit derives the bounds and the sorted snapping values that the glide reads.
 */
#include "camera/ZoomingCamera.h"

#include "engine/anim/Easing.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(ZoomingCamera::ZoomInfo, Value, UseForSnapping)
FIELDS(ZoomingCamera, minZoom, maxZoom, DefaultZoomLevel, zoomSpeed, ZoomLevels)

void ZoomingCamera::OnWake() {
    Base::OnWake();
    if (size_t(DefaultZoomLevel) >= ZoomLevels.size()) throw std::logic_error("ZoomLevels lacks the default level");
    ZoomInit();
    StartRoutine(opening, ZoomStart());
}

void ZoomingCamera::ZoomInit() {
    // minmax needs at least one level, which the check in OnWake ensures.
    auto [nearest, farthest] = std::ranges::minmax(ZoomLevels, {}, &ZoomInfo::Value);
    minZoomValue = nearest.Value;
    maxZoomValue = farthest.Value;
    snapZooms.clear();
    for (const ZoomInfo& level : ZoomLevels)
        if (level.UseForSnapping) snapZooms.push_back(level.Value);
    std::ranges::sort(snapZooms);
}

void ZoomingCamera::SetZoomValue(ZoomLevel level, float value) {
    ZoomLevels.at(size_t(level)).Value = value;
    ZoomInit();
}

void ZoomingCamera::SetZoomMinMax(float min, float max) {
    minZoom = min;
    maxZoom = max;
}

std::string ZoomingCamera::GetZoomLabel(int level) { return EnumText(NamesOfEnum(ZoomLevel{}), level); }

void ZoomingCamera::SetZoom(float value) {
    constexpr float leastSize = 0.1f;
    zoomPrev = std::exchange(zoom, value);
    // With the default limits of -80 and -270, a zoom of 0.5 gives -80 - 190 * 0.25 = -127.5: a
    // negative offset, against Forward.
    const float extent = ExtentAt(value);
    if (GetCamera()->orthographic) GetCamera()->orthographicSize = std::max(extent, leastSize);
    else cameraOffset = GetObject().Forward() * extent;
    OnZoom(value);
}

float ZoomingCamera::ZoomOfExtent(float extent) const {
    if (minZoom == maxZoom) return zoom;
    // Undoes ExtentAt: with the same limits, -127.5 gives a share of 0.25 and a zoom of 0.5. The
    // sign is put back after the root, so an extent short of minZoom gives a negative zoom.
    float share = (extent - minZoom) / (maxZoom - minZoom);
    return std::sqrt(std::abs(share)) * Sign(share);
}

void ZoomingCamera::TrySetZoom(float value) {
    if (!IsRestricted(Restrictions::Zoom)) SetZoom(value);
}

float ZoomingCamera::ZoomTarget() const {
    if (laterZoomRoutine) return laterZoom;
    if (zoomRoutine) return zoomTarget;
    return opening ? DefaultZoom() : zoom;
}

void ZoomingCamera::Zoom(float value, bool instant) {
    if (ShowDisabled()) return;
    // Whatever else changes the zoom would go on once this one has arrived.
    for (RoutineHandle* other : {&laterZoomRoutine, &opening, &glide}) other->Stop();
    zoomTarget = Clamp01(value);
    // A stopped routine doesn't reach its own UnblockOwn, so the restriction is lifted for it
    // here.
    if (zoomRoutine.Stop()) UnblockOwn(Restrictions::Zoom);
    if (instant) SetZoom(zoomTarget);
    else routines->StartRoutine(zoomRoutine, AnimateZoom(zoomTarget));
}

void ZoomingCamera::ZoomLater(float value, float seconds) {
    laterZoomRoutine.Stop();
    laterZoom = value;
    routines->StartRoutine(laterZoomRoutine, ZoomAfter(seconds));
}

Routine ZoomingCamera::ZoomAfter(float seconds) {
    co_await Seconds(seconds);
    // Zoom stops laterZoomRoutine, the very routine that runs here, so nothing may follow this
    // call.
    Zoom(laterZoom);
}

Routine ZoomingCamera::ZoomStart() {
    constexpr float fartherOut = 0.25f, rate = 0.75f;
    for (float weight = 0; weight < 1;) {
        TrySetZoom(DefaultZoom() + fartherOut * (1 - weight));
        weight += Clock::Delta() * rate;
        co_await NextFrame();
    }
    TrySetZoom(DefaultZoom());
}

// By frames, not by physics steps: those are fewer, and the picture would judder.
Routine ZoomingCamera::AnimateZoom(float target) {
    BlockOwn(Restrictions::Zoom);
    float zoomStart = zoom;
    for (float progress = 0; progress < 1; progress += Clock::Delta()) {
        // Not TrySetZoom, which heeds the restriction that this routine itself holds.
        SetZoom(Ease(EaseType::EaseInOutSine, zoomStart, target, progress));
        co_await NextFrame();
    }
    SetZoom(target);
    UnblockOwn(Restrictions::Zoom);
}

Routine ZoomingCamera::ClampZoomRoutine() {
    constexpr float nearEnough = 0.001f;
    // Read before TrySetZoom overwrites it: GlideTarget takes the direction from it.
    float zoomStart = zoomPrev;
    TrySetZoom(Clamp01(zoom));
    co_await NextFrame();

    float targetZoom = GlideTarget(zoomStart);
    // Each step covers a part of what is left, so the glide ends by nearness. While Zoom is
    // restricted the zoom stands still, and the loop waits.
    while (std::abs(targetZoom - zoom) >= nearEnough) {
        TrySetZoom(Lerp(zoom, targetZoom, Clock::Delta() * zoomSpeed));
        co_await NextFrame();
    }
    TrySetZoom(targetZoom);
}

float ZoomingCamera::GlideTarget(float zoomStart) const {
    if (snapZooms.empty()) return WithinLevels(zoom);
    // With levels 0.2, 0.5 and 0.8, going from 0.5 to 0.55 starts at index 1 and leads to index 2,
    // 0.8. Beyond either end the clamp keeps the last level.
    int next = GetNearestZoomLevelIndex(zoomStart) + int(Sign(zoom - zoomStart));
    return snapZooms[size_t(Clamp(next, 0, int(snapZooms.size()) - 1))];
}

// From the far end, so that the farther of two equally near levels wins.
int ZoomingCamera::GetNearestZoomLevelIndex(float value) const {
    auto nearest = std::ranges::min_element(snapZooms.rbegin(), snapZooms.rend(), {},
                                            [value](float level) { return std::abs(level - value); });
    return int(snapZooms.rend() - nearest) - 1;
}
