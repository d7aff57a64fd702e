#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}
class BubbleGroup;

// A place in a group, and the tilt there: clockwise, in degrees.
struct BubblePose {
    Vector2 position;
    float angle = 0;
};

// A marker over an object of the world. A derived class that overrides one of the hooks calls the one here too.
class Bubble : public Component {
    OBJECT(Bubble, Component)
public:
    Event<> OnShow, OnHide, OnRemove;

    BubbleGroup* Owner() const;
    virtual float Rotation() const { return 0; }
    virtual void SetRotation(float /*degrees*/) {}

    // Calls off a Hide that is still playing, but no removal.
    void Show();
    // After the animator's trigger or state "Hide" has played; without one at once, and then no routine is given.
    virtual RoutineHandle Hide();
    // Hides it, and takes it out of its group.
    RoutineHandle Remove(float delay = 0, bool updatePositions = true);
    // It is on its way out of its group.
    bool IsLeaving() const { return leaving != Leaving::No; }
    bool IsHiding() const { return isHiding; }

    void OnEnable() override { OnShow(); }
    void OnDisable() override;
    void OnDestroy() override;

protected:
    Ref<Animator> animations;

private:
    friend class BubbleGroup;
    // What the group does once the bubble is hidden.
    enum class Leaving : uint8_t { No, LeaveGap, CloseGap };

    Routine PlayHide();
    void Place(BubblePose pose);
    void MoveTo(BubblePose pose) { StartRoutine(move, Move(pose)); }
    Routine Move(BubblePose to);

    Ref<BubbleGroup> owner;
    Leaving leaving = Leaving::No;
    bool isHiding = false;
    std::optional<BubblePose> moveTarget;
    RoutineHandle move, hiding, hidingLater;
};
