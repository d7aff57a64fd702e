#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class EntityCollectable;

// On the root of a collectable's view, which has nothing else in it: shows one template for each number of lives.
class EntityCollectableView : public Component, public IEntityView {
    OBJECT(EntityCollectableView, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

    // For the entity's lives.
    void SetPrefab();
    void SetPrefab(int lives);
    // With a puff.
    void UpdatePrefab();

    void OnDestroy() override;

private:
    std::vector<Ref<SceneObject>> Prefabs;  // for one life, for two, …

    Ref<SceneObject> activePrefab, activeInstance;
    Ref<EntityCollectable> owner;  // none for the portrait of a kind
};
