/*
 * Gives the garbage and plant windows their common sweep. SetCollectables builds the target list,
 * TargetAt and IsInTurn decide whether the object under the finger counts, and UseTool collects it
 * or puts it in the start queue. CollectForced later serves the queued ones.
 */
#include "windows/clearing/UIToolWindow.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/collectables/EntityCollectable.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(UIToolWindow)

void UIToolWindow::SetCollectables(EntityBase& tapped, std::span<const DatabaseCategory> categories) {
    Entities others;
    for (DatabaseCategory category : categories)
        for (EntityBase* entity : PlayerEntities::Current()->GetEntities(category)) others.push_back(entity);
    SetTargetList(tapped, others);
}

EntityCollectable* UIToolWindow::TargetAt(const SceneObject& object) const {
    auto* collectable = dynamic_cast<EntityCollectable*>(EntityAt(object));
    if (!collectable || std::ranges::count(Targets(), collectable, &Ref<EntityBase>::Get) == 0) return nullptr;
    const auto* onMap = collectable->GetData<ComponentMapObjectData>();
    // The tapped entity and those without map data are let through without the test for being
    // clickable.
    return collectable == Target() || !onMap || onMap->IsClickable() ? collectable : nullptr;
}

bool UIToolWindow::IsInTurn(const EntityBase& entity) const { return IsCollected() || &entity == Target(); }

void UIToolWindow::AddInCollectedItem(EntityBase& entity) {
    // This must be asked before the base notes the entity, since afterwards there is no telling
    // that it was the first.
    if (!IsCollected()) HidePanelAndItems();
    UIFeedBase::AddInCollectedItem(entity);
}

void UIToolWindow::UseTool(EntityCollectable& collectable, int toolId) {
    AddInCollectedItem(collectable);
    const Item tool(toolId, 1);
    // Only a lacking tool leads to the queue; after any other result, even a failure, the entity
    // just counts as served.
    if (collectable.Collect(/*forced*/ false, tool.Data()) != CollectResult::RequiredItemError) return;
    const ItemData* required = collectable.ItemRequired();
    // If the tool has no icon, the entity's required item lends its own to the queue.
    StartQueueAdd(collectable, tool.Icon() || !required ? tool.Icon() : required->icon.Get());
}

bool UIToolWindow::CollectForced(EntityBase& collectable) {
    return dynamic_cast<EntityCollectable&>(collectable).Collect(/*forced*/ true) == CollectResult::Success;
}
