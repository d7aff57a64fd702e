#pragma once

#include "camera/bubbles/BubbleGroup.h"

// The anchor of an object's bubbles. Of its groups it shows one: the highest in priority, and of those the newest.
class BubbleNode : public Component {
    OBJECT(BubbleNode, Component)
public:
    // Raised once: subscribe again for the next time.
    Event<> OnHidden;

    // In the order in which they were added.
    const std::vector<Ref<BubbleGroup>>& Groups() const;
    int Count() const { return int(Groups().size()); }
    BubbleGroup* GroupAt(int index) const;
    BubbleGroup* GroupGetActive() const { return groupActive; }
    BubbleGroup* GroupFind(const BubbleKey& key) const;
    // One that has the key already vanishes at once, or is given back as it is.
    BubbleGroup* GroupAdd(const BubbleKey& key, int priority = 0, bool recreateIfExists = true);

    // See BubbleGroup::RemoveGroup. Without arguments, the one that is shown.
    RoutineHandle GroupRemove();
    RoutineHandle GroupRemove(const BubbleKey& key, float delay = 0,
                              float animationDelay = BubbleGroup::AnimationDelay);
    RoutineHandle GroupRemove(BubbleGroup* group, float delay = 0, float animationDelay = BubbleGroup::AnimationDelay);
    RoutineHandle GroupRemoveAll(float delay = 0, float animationDelay = BubbleGroup::AnimationDelay);

    void SetHidden(bool isHidden);
    // Back to what holds for all.
    void UpdateHidden() { SetHidden(isGlobalHidden); }
    static void SetGlobalHidden(bool isHidden);

    void OnWake() override;
    void OnEnable() override { UpdateVisibility(); }

private:
    void UpdateVisibility();
    void OnGroupRemoved(BubbleGroup& group);

    static inline std::vector<Ref<BubbleNode>> existingNode;
    static inline bool isGlobalHidden = false;

    // One that is destroyed before it was ever shown can't tell, and is dropped when the list is read.
    mutable std::vector<Ref<BubbleGroup>> groups;
    Ref<BubbleGroup> groupActive;
};
