#pragma once

#include "engine/object/Ref.h"

namespace Engine {
class SceneObject;
}

// The mirroring and the squash-and-stretch motions of a map object. All of them keep the mirror. One that was given
// no root does nothing.
class MapObjectScaling {
public:
    MapObjectScaling() = default;
    // The root's present size is the one it rests at. A flat root is never scaled in depth.
    MapObjectScaling(SceneObject& root, bool isFlat);

    // The larger the footprint, the less it squashes.
    void DampFor(Vector3 footprint);
    void Mirror(bool mirrored);
    void Rest();

    void PlayAppearance() { Squash(0.2f); }
    void Pump() { Squash(1); }
    void StartDisney();
    void StartDisney(SceneObject& part) const;
    void StopDisney();
    static void StopDisney(SceneObject& part);

private:
    void Squash(float firstSize);
    Vector3 Stage(float width, float height) const { return {width, height, isFlat ? 1 : width}; }
    Vector3 AnimKoef(Vector3 stage) const { return 1.f + (stage - 1.f) * animationKoef; }

    Ref<SceneObject> root;
    Vector3 baseScale{1};
    float animationKoef = 1;
    bool isFlat = false;
};
