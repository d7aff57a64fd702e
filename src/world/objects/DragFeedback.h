#pragma once

#include "engine/draw/SortingLayer.h"
#include "presentation/tweens/FloatLinearTweener.h"

class MapObject;
namespace Engine {
class SortingGroup;
class SpriteRenderer;
}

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
    std::vector<SpriteInfoBackup> backups;
};
