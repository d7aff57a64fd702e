#pragma once

#include "camera/CameraRig.h"

// The layer of GameCamera that zooms: one number from 0, the nearest, to 1, whose square sets the size of an
// orthographic camera, or the distance of another.
class ZoomingCamera : public CameraRig {
    OBJECT(ZoomingCamera, CameraRig)
public:
    enum class ZoomLevel : uint8_t { Close, Normal, Far, Swipe, NearClose };
    struct ZoomInfo {
        RECORD(ZoomInfo)
        float Value = 0;
        bool UseForSnapping = true;
    };

    static inline Event<float> OnZoom;

    float GetZoom() const { return zoom; }
    // Where a zoom that is under way or was put off leads; else the zoom. Whoever zooms for a while comes back to this.
    float ZoomTarget() const;
    // How much larger things will be seen there than now.
    float MagnificationAt(float value) const { return ExtentAt(zoom) / ExtentAt(value); }
    // The zoom with which the scene opens is under way.
    bool IsOpening() const { return bool(opening); }
    float DefaultZoom() const { return GetZoomValue(DefaultZoomLevel); }

    // For the game: clamped, over a second unless instant, and ignored while Show is restricted.
    void Zoom(float value, bool instant = false);
    void Zoom(ZoomLevel level, bool instant = false) { Zoom(GetZoomValue(level), instant); }
    // Unless another zoom is asked for meanwhile.
    void ZoomLater(float value, float seconds);
    // For the player: ignored while Zoom is restricted.
    void TrySetZoom(float value);
    // Whatever the value and the restrictions.
    void SetZoom(float value);

    // Glides to the next snapping level in the direction of the last change, unless the game is zooming.
    void ClampZoom() {
        if (!zoomRoutine) StartRoutine(glide, ClampZoomRoutine());
    }
    // For a player who zooms himself.
    void TakeOverZoom() {
        glide.Stop();
        laterZoomRoutine.Stop();
    }

    float GetZoomValue(ZoomLevel level) const { return ZoomLevels.at(size_t(level)).Value; }
    void SetZoomValue(ZoomLevel level, float value);
    // Takes effect with the next change of the zoom.
    void SetZoomMinMax(float min, float max);
    static std::string GetZoomLabel(int level);

protected:
    void OnWake() override;
    // The zoom that gives this size or signed distance.
    float ZoomOfExtent(float extent) const;
    // Between the nearest level and the farthest.
    float WithinLevels(float value) const { return Clamp(value, minZoomValue, maxZoomValue); }
    // Takes note of a zoom that the camera has already.
    void AdoptZoom(float value) { zoom = zoomPrev = value; }

private:
    float ExtentAt(float value) const { return LerpUnclamped(minZoom, maxZoom, value * std::abs(value)); }
    void ZoomInit();
    Routine ZoomStart();
    Routine AnimateZoom(float target);
    Routine ZoomAfter(float seconds);
    Routine ClampZoomRoutine();
    float GlideTarget(float zoomStart) const;
    int GetNearestZoomLevelIndex(float value) const;

    float minZoom = -80, maxZoom = -270;
    ZoomLevel DefaultZoomLevel = ZoomLevel::Normal;
    float zoomSpeed = 2;               // of the glide
    std::vector<ZoomInfo> ZoomLevels;  // by ZoomLevel; those after the last only serve for snapping

    float zoom = 0, zoomPrev = 0, zoomTarget = 0, laterZoom = 0;
    float minZoomValue = 0, maxZoomValue = 0;
    std::vector<float> snapZooms;  // ascending
    RoutineHandle opening, zoomRoutine, laterZoomRoutine, glide;
};

ENUM(ZoomingCamera::ZoomLevel, Close, Normal, Far, Swipe, NearClose)
