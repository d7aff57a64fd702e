#pragma once

#include "core/time/Delay.h"

class IMapObject;
class TweenAlpha;
namespace Engine {
class SpriteRenderer;
}

// The marker on the ground under what was tapped. It never jumps: it fades out where it is, and in at the new place.
class SelectionHighlight : public Component {
    OBJECT(SelectionHighlight, Component)
public:
    // Null when the scene has none.
    static SelectionHighlight* Instance() { return instance; }

    // These fade away after the next press, as soon as nothing is dragged and no window is open.
    void ShowHighlight(IMapObject& object, bool doFollow);
    void ShowHighlight(SceneObject& target, Vector3 size, bool doFollow);
    // This one stays until it is hidden.
    void ShowHighlight(Vector3 centre, Vector3 size);

    void Hide();
    void EnableHighlight();

private:
    void OnWake() override;
    void OnStart() override;

    void SelectTransform(IMapObject& object);
    void QueueHide();
    Routine FadeOut();
    Routine ShowUnder(Ref<SceneObject> target, Vector3 size, bool doFollow);
    Routine ShowAt(Vector3 centre, Vector3 size);
    void Place(Vector3 centre, Vector3 size);
    bool IsShown() const;
    void SwitchOff();

    static inline Ref<SelectionHighlight> instance;

    Ref<SceneObject> highlight;  // what is moved
    Ref<SpriteRenderer> sprite;  // its object is switched on and off
    Ref<TweenAlpha> alphaTweener;
    Vector2 Scale{1};  // of the footprint, across and deep
    Vector3 Offset{0.15f, 0.1f, 0.15f};
    float Padding = 0.1f;

    Delay::Conditions queueConditions;
};
