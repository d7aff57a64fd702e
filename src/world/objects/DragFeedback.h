#pragma once

#include "engine/draw/SortingLayer.h"
#include "presentation/tweens/FloatLinearTweener.h"

class MapObject;
namespace Engine {
class SortingGroup;
class SpriteRenderer;
}

// Beside the map, for a game whose buildings are all sprites and would fade out of sight.
class DragFeedbackSettings : public Component {
    OBJECT(DragFeedbackSettings, Component)
public:
    float leastAlpha = 0;  // the share of its own alpha that a dragged sprite keeps at least
};

// Played forward, it fades a dragged object, lifts its first child and draws it over its neighbours. Played in
// reverse, it puts all that back and then removes itself.
class DragFeedback : public FloatLinearTweener {
    OBJECT(DragFeedback, FloatLinearTweener)
public:
    // The object has a child.
    explicit DragFeedback(MapObject& dragged);

    void PlayForward() override;
    void SkipToEnd();
    // All is as before the drag at once, and this component is gone.
    void EndNow();

private:
    struct SpriteInfoBackup {
        Ref<SpriteRenderer> sprite;
        Color color;
        SortingLayer layer;
        int order;
    };

    void ApplyValue() override;
    void OnArrived(bool forward);
    void BringSpritesForward();
    void RestoreSprites();

    Ref<MapObject> dragged;
    Ref<SortingGroup> group;
    Ref<SceneObject> lifted;
    Vector3 lowPoint;
    float leastAlpha = 0;
    std::vector<SpriteInfoBackup> backups;
};
