#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class BubbleNode;

// On the root of what is seen of an entity, which adds it. Routines that should end with the view run here.
class EntityView : public Component {
    OBJECT(EntityView, Component)
public:
    // None once the entity has let go of it.
    EntityBase* Entity() const;
    // Holds the views of the entity's children; made when first asked for.
    SceneObject& ChildNode();
    // Without those of the entity's children.
    std::vector<IEntityView*> ViewInterfaces() const;

    // Made when first asked for, above the entity's height; null in a scene without the bubble service.
    BubbleNode* GetBubbleNode();

    void OnDestroy() override;

private:
    friend class EntityBase;

    Ref<EntityBase> entity;
    Ref<SceneObject> childNode;
};
