/*
 * Gives a yard its animal bubble when its view appears, and notes the yard's id in a set shared by
 * all instances. The id is dropped when the view goes or a load begins, so the next view gets a
 * bubble again.
 */
#include "ui_widgets/bubbles/rules/AnimalBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "engine/object/Fields.h"
#include "entities/producers/AnimalBubble.h"
#include "entities/producers/EntityYard.h"
#include "state/player/Player.h"

FIELDS(AnimalBubbleCreator)

void AnimalBubbleCreator::OnEnable() {
    heard.To<&Self::OnEntityVisibility>(EntityBase::OnEntityVisibility);
    heard.To<&Self::OnBeforeLoad>(Player::OnBeforeLoad);
}

void AnimalBubbleCreator::OnDisable() { heard.Stop(); }

void AnimalBubbleCreator::OnEntityVisibility(EntityView& view, bool visible) {
    EntityBase* entity = view.Entity();
    if (!entity) return;
    if (visible) Create(*entity);
    else yards.erase(entity->Id());
}

void AnimalBubbleCreator::Create(EntityBase& entity) {
    auto* yard = dynamic_cast<EntityYard*>(&entity);
    BubbleNode* anchor = yard ? yard->GetBubbleNode() : nullptr;
    // The anchor is tested before the insert, so a yard without one is not noted and can be tried
    // again.
    if (!anchor || !yards.insert(yard->Id()).second) return;
    if (auto* bubble = anchor->GroupAdd(nullptr)->AddPrefab<AnimalBubble>(BubbleType::Animal)) bubble->Init(yard);
}
