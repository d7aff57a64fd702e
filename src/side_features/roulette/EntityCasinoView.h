#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
}
class BubbleIcon;
class BubbleNode;
class EntityCasino;
class Player;

// In the wheel's view: its bubble tells that the player has a chip, or else that a video would bring one.
class EntityCasinoView : public Component, public IEntityView {
    OBJECT(EntityCasinoView, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;
    // None without a view.
    ::BubbleNode* BubbleNode() const;

    void OnStart() override;

private:
    void Check();
    void OnItemsChanged(Player& player, int itemId, double difference);
    void OnRepaired(EntityBase& repaired);

    Ref<Animator> animator;  // whatever turns on the building

    Ref<EntityCasino> owner;
    Ref<BubbleIcon> bubble;
};
