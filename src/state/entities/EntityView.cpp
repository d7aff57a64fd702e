/*
 * Links a scene object to its entity and gathers the views of child entities under one node, which
 * lets this view tell its own parts from theirs.
 */
#include "state/entities/EntityView.h"

#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(EntityView)

EntityBase* EntityView::Entity() const { return entity; }

SceneObject& EntityView::ChildNode() {
    constexpr std::string_view name = "childs";
    if (!childNode) childNode = GetObject().FindChild(name);
    if (!childNode) childNode = &SceneObject::Create(name, &GetObject());
    return *childNode;
}

std::vector<IEntityView*> EntityView::ViewInterfaces() const {
    auto parts = GetObject().GetComponentsBelow<IEntityView>(true);
    if (childNode)
        std::erase_if(parts, [&](IEntityView* part) {
            // A part below a child's view finds that view first and is dropped.
            return dynamic_cast<Component&>(*part).GetObject().GetComponentAbove<EntityView>() != this;
        });
    return parts;
}

BubbleNode* EntityView::GetBubbleNode() {
    return entity && entity->ViewObject() == this ? Bubbles::GetBubbleNode(*entity)
                                                  : Bubbles::GetBubbleNode(&GetObject());
}

// Somebody destroyed the object behind the entity's back.
void EntityView::OnDestroy() {
    // On quitting, PlayerEntities::OnDestroy has cleared the controller, so nothing is detached
    // then.
    if (entity && entity->Controller()) entity->ViewObjectDetach();
}
