#pragma once

#include "camera/bubbles/Bubbles.h"

// Bubbles that stand side by side on an anchor, which makes it. It goes with its last bubble.
class BubbleGroup : public Component {
    OBJECT(BubbleGroup, Component)
public:
    using PositionCalculator = std::function<BubblePose(int index, int count)>;
    // Seconds between the bubbles of a group that is removed.
    static constexpr float AnimationDelay = 0.1f;

    Event<BubbleGroup&> OnShow, OnHide, OnRemove;

    BubbleNode* Owner() const;
    const BubbleKey& Key() const { return key; }
    int Priority() const { return priority; }
    bool IsRemoved() const { return isRemoved; }

    // From left to right; those that are hiding still count.
    const std::vector<Ref<Bubble>>& GetBubbles() const;
    int Count() const { return int(GetBubbles().size()); }
    // From right to left.
    template <class T> std::vector<T*> GetBubbles() const {
        std::vector<T*> found;
        for (Bubble* bubble : GetBubbles())
            if (T* fitting = dynamic_cast<T*>(bubble)) found.insert(found.begin(), fitting);
        return found;
    }
    // The leftmost.
    template <class T> T* GetBubble(const std::function<bool(T&)>& condition = {}) const {
        for (Bubble* bubble : GetBubbles())
            if (T* fitting = dynamic_cast<T*>(bubble); fitting && (!condition || condition(*fitting))) return fitting;
        return nullptr;
    }

    // Each adds a copy of a template; without one of that class nothing is added, and null given.
    template <class T> T* AddPrefab(const T* original) {
        return original ? AddExisting(&InstantiateInactive(*original, &GetObject())) : nullptr;
    }
    template <class T = Bubble> T* AddPrefab(const BubbleType& type) { return AddPrefab(Bubbles::GetPrefab<T>(type)); }
    template <class T> T* AddPrefab() { return AddPrefab(Bubbles::GetPrefab<T>()); }
    // A group that is being removed stays for its new bubble.
    template <class T> T* AddExisting(T* bubble) {
        if (bubble) Add(*bubble);
        return bubble;
    }

    // These two give a routine to wait for, unless all is done at once. Of two delays the later order's holds.
    RoutineHandle RemoveBubble(Bubble* bubble, float delay = 0, bool updatePositions = true);
    RoutineHandle RemoveGroup(float delay = 0, float animationDelay = AnimationDelay);
    void ClearBubbles();
    // Now, and without animations.
    void RemoveGroupForced();
    // At the end of the frame, unless a bubble is added before.
    void DoRemove();

    // None restores the arc.
    void SetBubblePositions(PositionCalculator calculator);
    BubblePose GetBubblePosition(int index, int count) const;
    // At the end of the frame, or when the group is next shown.
    void UpdatePositionsDelayed();
    // Only when a pass is pending.
    void UpdatePositions(bool forceInstant = false);

    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class Bubble;
    friend class BubbleNode;
    class PendingDestruction;

    void Add(Bubble& bubble);
    void Revive();
    void FinishRemoval(Bubble& bubble);
    void Forget(Bubble& bubble);
    Routine UpdatePositionsAtEndOfFrame();
    Routine RemoveWhenEmpty();

    Ref<BubbleNode> owner;
    BubbleKey key;
    int priority = 0;
    // One that is destroyed before it was ever shown can't tell, and is dropped when the list is read.
    mutable std::vector<Ref<Bubble>> bubbles;
    PositionCalculator positionCalculatorOverridden;
    bool requireUpdate = false, isRemoved = false, hadBubbles = false;
    RoutineHandle removal;
    Ref<PendingDestruction> destruction;
};
