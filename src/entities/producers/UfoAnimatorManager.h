#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
}
class EntityBusiness;

// In the view of a business: while a job runs, a flying saucer fetches boxes from four spots in turn.
class UfoAnimatorManager : public Component, public IEntityView {
    OBJECT(UfoAnimatorManager, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;
    EntityBusiness* Owner() const { return owner; }

private:
    void OnProduceBegin();
    void OnProduceFinish();
    bool IsWorking() const;
    void Fly(std::string_view state);
    void TurnOff();
    Routine Begin();
    Routine Work();
    Routine End();

    Ref<Animator> boxAnimator, ufoAnimator, floorAnimator;

    Ref<EntityBusiness> owner;
};
