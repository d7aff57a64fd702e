#include "ui_widgets/bubbles/rules/AnimalBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "engine/object/Fields.h"
#include "entities/producers/AnimalBubble.h"
#include "entities/producers/EntityYard.h"
#include "state/player/Player.h"

FIELDS(AnimalBubbleCreator)

void AnimalBubbleCreator::OnEnable() {
    EntityBase::OnEntityVisibility.Add<&AnimalBubbleCreator::OnEntityVisibility>(this);
    Player::OnBeforeLoad.Add<&AnimalBubbleCreator::OnBeforeLoad>(this);
}

void AnimalBubbleCreator::OnDisable() {
    EntityBase::OnEntityVisibility.Remove<&AnimalBubbleCreator::OnEntityVisibility>(this);
    Player::OnBeforeLoad.Remove<&AnimalBubbleCreator::OnBeforeLoad>(this);
}

void AnimalBubbleCreator::OnEntityVisibility(EntityView& view, bool visible) {
    EntityBase* entity = view.Entity();
    if (!entity) return;
    if (visible) Create(*entity);
    else yards.erase(entity->Id());
}

void AnimalBubbleCreator::Create(EntityBase& entity) {
    auto* yard = dynamic_cast<EntityYard*>(&entity);
    BubbleNode* anchor = yard ? yard->GetBubbleNode() : nullptr;
    if (!anchor || !yards.insert(yard->Id()).second) return;
    if (auto* bubble = anchor->GroupAdd(nullptr)->AddPrefab<AnimalBubble>(BubbleType::Animal)) bubble->Init(yard);
}
