#pragma once

#include "entities/producers/IdleBubbleView.h"

class EntityYard;
namespace Engine {
class Animator;
}

// Shows whether any animal of a yard is fed or ready.
class YardViewController : public IdleBubbleView {
    OBJECT(YardViewController, IdleBubbleView)
public:
    void Init(EntityBase* entity, EntityData& kind) override;
    void CheckState() override;

private:
    void OnYardChanged(EntityYard& yard);

    Ref<Animator> anim;
    bool useBubble = false;

    Ref<EntityYard> owner;
};
