#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
}
class ItemStorage;

// In the view of a storage's building: shows how full the storage is, and celebrates its enlargement. On a friend's
// farm the building keeps its authored look.
class StorageViewController : public Component, public IEntityView {
    OBJECT(StorageViewController, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;
    // From 0 for empty; 0 too for an unlimited storage, and for one that doesn't exist.
    float Fill() const { return fill; }

    void OnWake() override;

private:
    void Refresh();
    void OnStorageUpgraded(ItemStorage& upgraded, SceneObject*);

    std::string storageName;
    Ref<Animator> animator;
    std::string fillParam = "fill", triggerLevelUp = "levelUp";

    Ref<EntityBase> owner;
    Ref<ItemStorage> storage;
    float fill = 0;
};
