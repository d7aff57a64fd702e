#pragma once

#include "presentation/tweens/ValueTween.h"

namespace Engine {
class Frame;
}

// A property of the object's frame; it starts and ends softly whatever the method. Without a frame it reads zero.
class FrameTween : public ValueTween<Vector2> {
    OBJECT(FrameTween, UITweener)
public:
    Vector2 Value() final;
    void SetValue(Vector2 value) final;

protected:
    FrameTween() : ValueTween(Vector2(0)) {}
    void OnUpdate(float eased, bool isFinished) override;

private:
    virtual Vector2 Read(const Frame& frame) const = 0;
    virtual void Write(Frame& frame, Vector2 value) const = 0;
    Frame* Target();

    Ref<Frame> target;
};
