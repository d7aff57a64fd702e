#pragma once

#include "engine/anim/Easing.h"
#include "presentation/effects/SpawnableProp.h"
#include "ui/spaces/GUISpaces.h"

namespace Engine {
class Canvas;
class Frame;
}
class TweenAlpha;

// A pointer: it lies on the interface and follows a widget or a thing of the world, or travels between several.
// FloatingGUI hands them out. A derived class that overrides one of the hooks calls the one here too.
class FloatingElement : public SpawnableProp {
    OBJECT(FloatingElement, SpawnableProp)
public:
    struct TargetElement {
        TargetElement() = default;
        // For a widget the offset counts from its middle, in shares of its size; for the world in its units.
        TargetElement(SceneObject* target, Vector3 offset, EaseType easing);
        Vector2 GetPosition(const Frame& frame) const;

        Ref<SceneObject> Target;
        Vector3 Offset{};
        CoordSpace Space = CoordSpace::WorldSpace;
        EaseType Tweener = EaseType::Linear;  // of the way to the next one
    };

    // Where a point is drawn, in the frame's own space.
    static Vector2 GetPosition(Vector3 position, Vector3 offset, const Frame& frame, CoordSpace space);

    // It is drawn only with both: no other pointer is singled out, and its owner's switch is on.
    bool IsActive = true, IsVisible = true;

    const std::vector<TargetElement>& Targets() const { return targets; }
    // The nearest that there is; without any, one that points at nothing.
    const TargetElement& GetTarget(int index) const;
    CoordSpace Space() const { return GetTarget(0).Space; }
    SceneObject* Target() const { return GetTarget(0).Target; }
    Vector3 Offset() const { return GetTarget(0).Offset; }
    // At 1.5 it is halfway from the second to the third.
    float CurrentTarget() const { return currentTarget; }
    void SetCurrentTarget(float value);

    void Show();
    // Back to the pool. Owners call FloatingGUI::Hide.
    void Hide();
    // Its only target. For a widget it moves into that widget's branch, and is hidden and destroyed with it.
    virtual void Set(SceneObject* target, Vector3 offset, EaseType easing = EaseType::Linear);
    virtual void Add(SceneObject* target, Vector3 offset, EaseType easing = EaseType::Linear);
    // Drops the targets that are gone, and goes to its place. False when none is left.
    bool Follow();

    void OnWake() override;
    void OnEnable() override;
    void OnDespawned() override;

protected:
    virtual void OnShow() {}
    virtual void OnHide() {}
    virtual void OnUpdate(const TargetElement& left, const TargetElement& right, float mix);
    // Its parent's, in which places are worked out.
    const Frame& CanvasFrame() const;

private:
    void ResetSorting();
    void MoveAbove(SceneObject& widget);

    Ref<TweenAlpha> alphaTweener;
    Ref<Canvas> ownCanvas;
    std::vector<TargetElement> targets;
    float currentTarget = 0;
};
