#pragma once

#include "engine/scene/Component.h"

class EntityCollectable;
class ItemData;

// On the root of a tool's template that plays in a way of its own. It removes its object itself.
class EntityCollectableAnimation : public Component {
    OBJECT(EntityCollectableAnimation, Component)
public:
    // With the view of what is collected, which may go meanwhile.
    virtual Routine PlayAnimation(Ref<SceneObject> target) = 0;
};

// The scene's tool animations: while something is collected, a copy of its tool's template works on it, and it takes
// no taps. A template's animator plays once, for at least three seconds.
class EntityCollectableAnimations : public Component {
    OBJECT(EntityCollectableAnimations, Component)
public:
    struct ItemAnimation {
        RECORD(ItemAnimation)
        Ref<ItemData> Data;
        Ref<SceneObject> Prefab;
    };

    std::vector<ItemAnimation> Animations;

    // None when no entry serves its required tool, whichever the player used.
    std::optional<Routine> OnCollect(EntityCollectable& collectable);

    void OnWake() override;
    void OnDestroy() override;

private:
    Routine Animation(Ref<EntityCollectable> owner, Ref<SceneObject> prefab);
};
