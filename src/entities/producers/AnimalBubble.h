#pragma once

#include "camera/bubbles/Bubble.h"
#include "engine/object/Listening.h"

class ComponentJobQueueData;
class EntityAnimal;
class EntityBase;
class EntityYard;
namespace Engine {
class ClipPlayer;
class Sprite;
class SpriteRenderer;
}

// A yard's one small bubble. It visits the animals in turn, with long pauses, and shows what a hungry one wants or
// that one is ready.
class AnimalBubble : public Bubble {
    OBJECT(AnimalBubble, Bubble)
public:
    // With the yard, at each visit.
    static inline Event<EntityBase&> OnYardNotification;

    void Init(EntityYard* yard);
    bool BubbleVisible() const { return MyTransform->IsActive(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Check();
    Routine Visit(Ref<EntityAnimal> animal, Ref<Sprite> icon);
    void ShowBubble(Sprite* icon, SceneObject& anchor);
    Routine UpdatePosition(Ref<SceneObject> anchor);
    void Subscribe(ComponentJobQueueData& queue);
    void Unsubscribe();
    void HideEarly();

    Ref<SpriteRenderer> image;
    Ref<SceneObject> MyTransform;  // a child: what is shown, and follows the animal
    Ref<ClipPlayer> MyAnimation;   // with the clips "Show" and "Hide"

    Ref<EntityYard> currentYard;
    Ref<ComponentJobQueueData> currentAnimal;
    Listening heard{this};  // of its queue
    RoutineHandle checking, following;
};
