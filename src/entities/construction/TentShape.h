#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class Frame;
}
class TentTapeViewController;

// What the templates of all tents have in common: they stretch to a footprint, and their animator has the truth values
// "isComplete" and "isFinished". Any part may be missing. A size is cells across, high and deep.
class TentShape : public Component {
    OBJECT(TentShape, Component)
public:
    // A tent that has begun to open is left alone for so long.
    static constexpr float OpeningSeconds = 4;

    static void TakeDownAllIn(SceneObject& container);
    // Whole cells, and at least one each way; the height stays.
    static Vector3 Normalized(Vector3 size);
    static float MeanSide(Vector3 size) { return (size.x + size.z) / 2; }

    void SetSize(Vector3 value);
    virtual void Resize();

    void IsComplete(bool value);
    void IsFinished();

protected:
    Vector3 defaultSize{1};  // the footprint that it was made for
    Vector3 size;

private:
    Ref<SceneObject> scalable;
    Ref<Frame> resizable;
    // Below the scalable object. They grow evenly, with the mean of the footprint's sides.
    std::vector<Ref<SceneObject>> proportional;
    std::vector<Ref<TentTapeViewController>> tapes;
    Ref<Animator> animator;
};
