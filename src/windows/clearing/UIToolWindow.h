#pragma once

#include "core/data/DatabaseCategory.h"
#include "windows/recipes/UIFeedBase.h"

class EntityCollectable;

// What the windows of garbage and of plants share: a tool is swept over collectables, from the tapped one on, and
// those for which the player lacks it wait in the start queue.
class UIToolWindow : public UIFeedBase {
    OBJECT(UIToolWindow, UIFeedBase)
protected:
    // The tapped one, and the player's others of those categories.
    void SetCollectables(EntityBase& tapped, std::span<const DatabaseCategory> categories);
    // The target to whose view the object belongs. What a tap couldn't reach, as on land that isn't bought, is none.
    EntityCollectable* TargetAt(const SceneObject& object) const;
    // A drag begins with the tapped one, so that the way to it clears nothing.
    bool IsInTurn(const EntityBase& entity) const;

    // The first one takes the sheet out of the way.
    void AddInCollectedItem(EntityBase& entity) override;
    // It counts as served whatever it answers.
    void UseTool(EntityCollectable& collectable, int toolId);
    // For a tool that is paid.
    static bool CollectForced(EntityBase& collectable);
};
