#pragma once

#include "presentation/tweens/ValueTween.h"

// The local scale. A curve may lead it beyond its ends.
class TweenScale : public ValueTween<Vector3> {
    OBJECT(TweenScale, UITweener)
public:
    TweenScale() : ValueTween(Vector3(1)) {}
    static TweenScale& Begin(SceneObject& object, float duration, Vector3 scale);

    Vector3 Value() override { return GetObject().LocalScale(); }
    void SetValue(Vector3 value) override { GetObject().SetLocalScale(value); }

protected:
    void OnUpdate(float eased, bool) override { SetValue(from * (1 - eased) + to * eased); }
};
