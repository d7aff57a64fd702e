#pragma once

#include "camera/bubbles/BubbleIcon.h"
#include "world/map/IClickable.h"

namespace Engine {
class Camera;
}
class MapObject;

// An icon bubble that stays on the screen: when its place leaves the view, it waits at the edge and points there.
class BubbleBounded : public BubbleIcon, public IClickable {
    OBJECT(BubbleBounded, BubbleIcon)
public:
    void Init(Sprite* sprite, Callback<> tapAction);
    void OnTap() override { onTap(); }
    // Also takes the way it has been put as its resting pose, and the map object above it as what it points at.
    void SetRotation(float degrees) override;

    void OnWake() override;
    void OnLateFrame() override;

private:
    // All local; the rotation is the pointer's.
    struct Pose {
        Vector3 position, scale{1};
        Quaternion rotation;
    };

    Pose CurrentPose() const;
    void Rest(float step);
    void WaitAtEdge(const Camera& camera, Vector3 home, Vector2 edge, float farness, float step);
    void ScaleTowardOffscreenSize(float share);
    void TurnPointer(Quaternion target, float step);

    Ref<SceneObject> RotationTarget;
    float Padding = 32;       // in units of the interface
    float AngleOffset = 0;    // degrees
    float OffscreenSize = 1;  // its scale in the world when its place is far away

    Pose base, lastShown;
    Ref<MapObject> pointedAt;
    Vector3 ownerOffset;
    Callback<> onTap;
};
