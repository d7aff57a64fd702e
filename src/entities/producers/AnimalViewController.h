#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"
#include "state/entities/EntityState.h"
#include "state/entities/IEntityView.h"

class EntityAnimal;
class IMapObject;
class Unit;
namespace Engine {
class Animator;
}

// Shows an animal hungry, fed or ready, and lets it walk about its yard while it is fed.
class AnimalViewController : public Component, public IEntityView {
    OBJECT(AnimalViewController, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

private:
    void OnStateChanged(EntityBase& entity, EntityState state);
    void OnCollected();
    void OnClick();
    void MapOnDragStart(IMapObject& object);
    void MapOnDragFinalize(IMapObject* object);
    bool IsYard(const IMapObject* object) const;
    enum class Mood { Content, Hungry, Ready };
    void SetMood(Mood mood);
    void Walk();

    // With the booleans "IsHungry" and "IsReady", and the triggers "Collect", "Click", "Feed" and "Idle".
    Ref<Animator> anim;
    SoundId startSound = "pop";

    Ref<EntityAnimal> owner;
    Ref<Unit> unit;
};
