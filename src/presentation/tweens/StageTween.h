#pragma once

#include "presentation/tweens/UITweener.h"

// Scales in their order: any row of them, or one written in braces. Only for passing: it doesn't own them.
struct ScaleStages : std::span<const Vector3> {
    using span::span;
    ScaleStages(std::initializer_list<Vector3> stages) : span(stages.begin(), stages.size()) {}
};

// Leads the local scale through stages that share the duration equally. A mirrored object stays mirrored.
class StageTween : public UITweener {
    OBJECT(StageTween, UITweener)
public:
    std::vector<Vector3> Stages;

    // The object's own size, unmirrored: what a stage tween that is under way was begun with, else its scale.
    static Vector3 RestScale(const SceneObject& object);

    void SetStartToCurrentValue() override;
    void SetEndToCurrentValue() override;

protected:
    void OnUpdate(float eased, bool isFinished) override;

    template <class Tween>
    static Tween* BeginStages(SceneObject& object, float duration, Vector3 baseScale, ScaleStages scale, Style style) {
        if (scale.empty()) return nullptr;
        Tween& tween = Begin<Tween>(object, duration);
        tween.style = style;
        tween.SetStages(baseScale, scale);
        tween.EndIfInstant();
        return &tween;
    }

private:
    void SetStages(Vector3 baseScale, ScaleStages scale);

    std::optional<Vector3> base;
};
