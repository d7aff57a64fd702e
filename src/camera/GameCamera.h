#pragma once

#include "camera/GestureCamera.h"
#include "engine/anim/Curve.h"

// The world's one camera, and the name under which the game uses all of its layers: ground geometry, input
// restrictions, scrolling, zoom, gestures and the frame rate. This last one lets the game move the camera itself.
// A flight ends the gesture in progress without a word, and takes the world from the player until it arrives.
class GameCamera : public GestureCamera {
    OBJECT(GameCamera, GestureCamera)
public:
    // A view that goes back to its pool is nobody to follow, whoever is spawned there next.
    using Targets = std::vector<Spawned<>>;

    // The newest; null when there is none.
    static GameCamera* Instance() { return instance; }

    // Raised once, then emptied: subscribe after starting the flight. Also raised when another flight takes over.
    static inline Event<> OnCameraReach;
    static inline Event<> OnStopFollow;

    // Flights are ignored while Show is restricted. Without a duration, it follows from the distance.
    void Show(Vector3 point, float duration = 0, bool useOffset = false);
    // Aims at half the height.
    void Show(SceneObject* target, float height, float duration = 0, bool useOffset = false);
    void Show(ISizeDefine* target, float duration = 0, bool useOffset = false);
    // In the middle of what a window leaves free that covers so many pixels from the left and from below, at the zoom
    // that is being reached.
    void ShowBeside(Vector3 point, Vector2 covered);
    // Keeps the target, or the centre of several, in view until the player touches the world.
    void Follow(SceneObject* target, bool useOffset = false);
    void Follow(Targets targets, bool useOffset = false);

    // These four act whatever is restricted.
    void StopFollow();
    void ShowInstant(Vector3 point, bool useOffset = false);
    // Blends toward another camera's position and size. Finalising animates the zoom back into its range.
    void SyncCamera(const Camera& other, float weight, bool finaliseZoom);
    // Puts the camera's object there.
    void MoveTo(Vector3 position, bool finaliseZoom);

    // A show or a follow is moving the camera.
    bool IsShowing() const { return show; }
    const Targets& CurrentShowTargets() const { return showTargets; }
    float ShowDurationDefault() const { return showDuration; }
    float ShowDuration(Vector3 point) const { return DurationTo(PointFlattenHeight(point) + cameraOffset); }
    // How far behind its target a flight aims, which leaves room for a window above that.
    Vector3 ShowCameraOffset() const;

private:
    void OnWake() override;
    void OnEnable() override;
    void OnLateFrame() override;

    void Interrupt();
    void Fly(Routine routine, Targets targets, bool useOffset);
    void HandBack();
    Routine ShowRoutine(Vector3 point, float duration);
    Routine FollowRoutine(Targets targets, Vector3 heightOffset);
    // As near as the map's borders let the camera rest: beyond them it would be pulled back on arrival.
    Vector3 PositionOver(Vector3 point) const {
        return WithinBorders(point + ShowCameraOffset(), GetZoom()) + cameraOffset;
    }
    float DurationTo(Vector3 position) const;
    void Approach(Vector3 position, float progress);

    static inline Ref<GameCamera> instance;

    Vector2 showCameraOffset;  // at zoom 0 and at zoom 1
    Curve showApproachCurve;   // the share of the remaining way that a frame goes, over the flight's progress
    float showDuration = 0.85f;

    bool show = false, useCameraOffset = false;
    Targets showTargets;
};
